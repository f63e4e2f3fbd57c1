#pragma once

#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"
#include "player/store/DataCacheOnlineConfig.h"

namespace vantor {

// An entry of the list that the server keeps of the player.
struct OnlineRequirementDto {
  static void Describe(engine::TypeBuilder& type);
  std::optional<engine::UtcTime> ValidUntil() const { return _validUntil; }

  std::string requirementId;
  std::string validUntil;  // ISO 8601, in UTC; empty for ever

 private:
  void ParseValidUntil();
  std::optional<engine::UtcTime> _validUntil;
};

// The list as a whole is the server's.
class OnlineRequirementsKeyAuthority : public ADataCacheReadOnlyKeySpecifier {
 public:
  static void Describe(engine::TypeBuilder& type);
  KeyComparerEntry GetReadOnlyKey() const override;
};

// Whether the server's list has an entry, which the value names. A new list counts from the next start on.
class OnlineRequirementController : public ARequirementController<StringComparatorRequirementDto> {
 public:
  static constexpr const char* ONLINE_REQUIREMENTS_KEY = "OnlineRequirements";
  static void Describe(engine::TypeBuilder& type);

  std::string RequirementType() const override { return "online_requirement"; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const StringComparatorRequirementDto& requirement) override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  std::vector<OnlineRequirementDto> _onlineRequirements;
};

}  // namespace vantor
