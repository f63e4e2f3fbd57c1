#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "inventory/requirements/ARequirementController.h"

namespace vantor {

class AnalyticsService;
class DataCache;

// One group of a test, as the settings document has it.
struct AbTestingAbTestDto {
  static void Describe(engine::TypeBuilder& type);
  float Weight() const { return weight; }

  std::string abTestId;
  std::string abGroupId;
  float weight = 0;  // its share of the players
};

// The group that the player was drawn into.
struct AbTestingPick {
  static void Describe(engine::TypeBuilder& type);
  const std::string& Id() const { return abTestId; }

  std::string abTestId;
  std::string abGroupId;
};

// Puts the player into one group of each test, for good. Each group is a requirement too, "test_group", which only
// those in it fulfil.
class AbTestingService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* PICKS_KEY = "AbTestingService.AbTestingPicks";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  std::optional<std::string> GetAbGroupId(std::string_view abTestId) const;
  // For tools. Requirements follow after a restart of the game.
  void ForceAbGroupId(const std::string& abTestId, const std::string& abGroupId);
  // The groups of all tests, and the player's, also those of tests that are over.
  const std::vector<AbTestingAbTestDto>& Settings() const { return _abTests; }
  const std::vector<AbTestingPick>& AbTestingPicks() const { return *_picks; }

 private:
  AbTestingPick* FindPick(std::string_view abTestId) const;
  void AssignGroups();
  void StorePicks();

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCache> _dataCache;
  std::vector<AbTestingAbTestDto> _abTests;
  std::shared_ptr<std::vector<AbTestingPick>> _picks;
};

struct AbTestingRequirementDto : RequirementDto {
  static void Describe(engine::TypeBuilder& type);
  AbTestingRequirementDto() = default;
  explicit AbTestingRequirementDto(AbTestingAbTestDto abTest);

  AbTestingAbTestDto AbTest;
};

class AbTestRequirementController : public ARequirementController<AbTestingRequirementDto> {
 public:
  static constexpr const char* REQUIREMENT_TYPE = "ab_test";
  static void Describe(engine::TypeBuilder& type);

  std::string RequirementType() const override { return REQUIREMENT_TYPE; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const AbTestingRequirementDto& requirement) override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  engine::Ref<AbTestingService> _abTesting;
};

}  // namespace vantor
