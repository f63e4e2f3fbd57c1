/*
 * Registers the station's component types with the current engine::TypeRegistry, all in one call.
 */
#include "engine/types/Type.h"
#include "meta/station/ChapterWayView.h"
#include "meta/station/FullDiskNotice.h"
#include "meta/station/GameRequirements.h"
#include "meta/station/MainPages.h"
#include "meta/station/MetaHuds.h"
#include "meta/station/NavigationBarButton.h"
#include "meta/station/NavigationBarView.h"
#include "meta/station/RequirementGates.h"
#include "meta/station/StageTexts.h"
#include "meta/station/ToasterView.h"

namespace vantor {

void RegisterMetaStationTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<MainChapterPageView, MainProgressPageView, ChapterWayView, FullDiskNotice>();
  // AStageText is abstract and isn't added; its three subclasses are.
  types.Add<PlayButtonTextChange, StageDescriptionView, StageNameView>();
  types.Add<MetaTopHud, MetaBotHud, NavigationBarView, NavigationBarButton>();
  // ARequirementGate isn't added either, though the two requirement views name it as their base in
  // Describe.
  types.Add<ToasterView, ToasterHolderView, ButtonRequirementView, NavigationButtonRequirementView>();
  types.Add<ContextChangeRequirementController, EnergyRequirementController>();
}

}  // namespace vantor
