/*
 * Checks how looks lie over each other on an entity with two wagons, A and B: an effect, a hit
 * flash on one wagon and a selection. The red of a material stands for its look, so a reading
 * between two values shows a blend under way.
 */
#include "entities/look/EntityMaterialReplacer.h"

#include <gtest/gtest.h>

#include "engine/picture/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

class LookTest : public testing::Test {
 protected:
  LookTest() {
    // The entries go by layer: effects switch at once, damage blends in 0.2 s and then ends
    // itself, selection blends as long and stays.
    test.Put("Looks.asset.json", R"({"type": "vantor.EntityMaterialReplacerSettingsSO", "_layerSettings": {"_data": [
        {"transitionTime": 0}, {"transitionTime": 0.2, "transitionCurve": "Linear", "autoDisableAfterTransition": true},
        {"transitionTime": 0.2, "transitionCurve": "Linear"}, {}]}})");
    test.Put("Train.template.json", R"({"components": [{"type": "vantor.EntityView", "_entityConfig":
          {"type": "vantor.EntityConfigSO", "Id": "train"}},
        {"type": "vantor.EntityMaterialReplacer", "_settings": "Looks"}], "children": [
          {"name": "A", "components": [{"type": "engine.MeshRenderer"}, {"type": "vantor.MaterialSubReplacer"}]},
          {"name": "B", "components": [{"type": "engine.MeshRenderer"}, {"type": "vantor.MaterialSubReplacer"}]}]})");
    test.Mount();
    const auto object = Content::Current().Load<Template>("Train")->Instantiate(nullptr, true);
    entity = &object->Get<EntityView>()->Controller();
    replacer = entity->GetEntityComponent<EntityMaterialReplacer>();
  }
  static Ptr<Material> Of(float red) {
    auto material = New<Material>("Unlit");
    material->SetColor("_BaseColor", {red, 0, 0, 1});
    return material;
  }
  Ref<SceneObject> Wagon(const char* name) { return SceneWorld::Current().FindByName(name); }
  float Red(const char* name) { return Wagon(name)->Get<MeshRenderer>()->GetMaterial()->Color("_BaseColor").r; }

  TestEntities test;
  EntityController* entity = nullptr;
  Ref<EntityMaterialReplacer> replacer;
};

TEST_F(LookTest, AHitFlashesOnOneWagonAndEndsInTheLookBelow) {
  // These become the source looks, so they have to be there before the first material is laid
  // over; renderers without a material are passed over.
  for (const char* wagon : {"A", "B"}) Wagon(wagon)->Get<MeshRenderer>()->SetMaterial(Of(0));
  const auto frost =
      New<EffectDefinition>(EffectDefinition::Create(EffectId::CreateCustom(), "frost").VisualMaterial(Of(0.5f)));
  const auto effect = entity->Model().Effects().AddEffect(New<Effect>(frost, VersionedEntityController(*entity)));
  test.Frames(3);
  EXPECT_FLOAT_EQ(Red("A"), 0.5f);

  const Ptr<Material> flash = Of(1);
  replacer->SetMaterial(flash, EntityMaterialLayer::Damage, Wagon("B"));
  test.Seconds(0.1);
  // Halfway through the 0.2 s the red is near 0.75, between the frost's 0.5 and the flash's 1.
  EXPECT_GT(Red("B"), 0.6f);
  EXPECT_LT(Red("B"), 0.95f);
  EXPECT_FLOAT_EQ(Red("A"), 0.5f);
  // Enough for 0.2 s up to the flash and 0.2 s back to the frost.
  test.Seconds(0.5);
  EXPECT_FLOAT_EQ(Red("B"), 0.5f);

  entity->Model().Effects().RemoveEffect(effect);
  test.Frames(3);
  EXPECT_FLOAT_EQ(Red("A"), 0);

  // A selection ends the flash, and its own end leads to the source.
  replacer->SetMaterial(flash, EntityMaterialLayer::Damage);
  test.Seconds(0.1);
  replacer->SetMaterial(Of(0.25f), EntityMaterialLayer::Selection);
  test.Seconds(0.3);
  EXPECT_FLOAT_EQ(Red("A"), 0.25f);
  replacer->ResetMaterial(EntityMaterialLayer::Selection);
  test.Seconds(0.3);
  // The flash was dropped when the selection took over; otherwise it would come up again here.
  EXPECT_FLOAT_EQ(Red("A"), 0);
}

}  // namespace
}  // namespace vantor
