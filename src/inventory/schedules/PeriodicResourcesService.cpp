/*
 * Gives resources a fresh count in each cycle by keeping them in the inventory under ids that
 * carry the cycle. At the start the settings are checked, outdated ids deleted and leftovers under
 * the plain id moved; from then on OnResourceReceived moves what arrives. Reading goes the same
 * way: GetPeriodicResourceId builds the id of the current cycle and the inventory is asked for
 * that one. The requirement controller compares this count and asks for a refresh when the
 * inventory changes.
 */
#include "inventory/schedules/PeriodicResourcesService.h"

#include <fmt/format.h>

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManager.h"
#include "core/values/ListExtension.h"
#include "engine/types/Describe.h"
#include "framework/storage/SavedTogether.h"
#include "framework/time/TimeServiceHelper.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/TransactionContext.h"

namespace vantor {

using engine::LocalTime;

namespace {

// Together with the type below it mirrors the nesting of the settings, where the list is at
// periodic_resources.resources.
struct PeriodicResourcesModuleDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<PeriodicResourcesModuleDto>().Field("resources", &PeriodicResourcesModuleDto::resources);
  }
  std::vector<PeriodicResourceDto> resources;
};

struct PeriodicResourcesRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<PeriodicResourcesRemoteSettingsDto>().Field("periodic_resources",
                                                           &PeriodicResourcesRemoteSettingsDto::periodic_resources);
  }
  PeriodicResourcesModuleDto periodic_resources;
};

// Gives, for example, "03/07/2024 09:05:00". Fractions of a second are dropped, so two cycles that
// start within the same second would share an id. The fixed widths matter to HaveSameForm and
// IsEarlier.
std::string FormatDateAndTime(LocalTime date) {
  const auto day = std::chrono::floor<std::chrono::days>(date);
  const std::chrono::year_month_day ymd(day);
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(date - day));
  return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", unsigned(ymd.month()), unsigned(ymd.day()), int(ymd.year()),
                     time.hours().count(), time.minutes().count(), time.seconds().count());
}

// Digits and other characters at the same places, as in the ids of one unit's cycles.
bool HaveSameForm(std::string_view a, std::string_view b) {
  // Texts of different length are never of the same form. "2024-03-05" matches "2024-03-06", but
  // "big_2024-03-05" doesn't.
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  return std::ranges::equal(a, b, [&](char x, char y) { return x == y || (isDigit(x) && isDigit(y)); });
}

// Of cycles in the same form. That of a moment begins with the month.
bool IsEarlier(std::string_view a, std::string_view b) {
  // With the month in front, plain text order would put "12/31/2023 00:00:00" after "01/01/2024
  // 00:00:00". So the year, here after the last slash, is compared first and the whole text
  // decides within a year. In the other forms the year is taken from the front.
  const bool isMoment = a.find('/') != std::string_view::npos;
  const size_t year = isMoment ? a.rfind('/') + 1 : 0;
  return std::pair(a.substr(year, 4), a) < std::pair(b.substr(year, 4), b);
}

}  // namespace

void PeriodicResourceDto::Describe(engine::TypeBuilder& type) {
  type.Class<PeriodicResourceDto>("Zelkor.PeriodicResourcesNS.PeriodicResourceDto")
      .Field("resourceId", &PeriodicResourceDto::resourceId)
      .Field("frequency", &PeriodicResourceDto::frequency)
      .Field("isUtc", &PeriodicResourceDto::isUtc);
}

void PeriodicResourcesService::Describe(engine::TypeBuilder& type) {
  type.Class<PeriodicResourcesService>("Zelkor.PeriodicResourcesNS.PeriodicResourcesService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> PeriodicResourcesService::GetDependencyClasses() const {
  auto classes = ServiceTypes<OnlineDateService, PlayerInventoryService>();
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> PeriodicResourcesService::AsyncInit() {
  // Ends the subscriptions of an earlier start, so that a second one doesn't move each receipt
  // twice.
  ResetService();
  BindService(_onlineDateService);
  BindService(_playerInventoryService);
  auto resources = IRemoteSettings::Get<PeriodicResourcesRemoteSettingsDto>().periodic_resources.resources;
  // A trial run, which needs the date service bound above. A resource whose suffix throws an
  // engine::Error, such as one without a unit, is logged and dropped here rather than failing in
  // later calls. The offset of 1 tries the next cycle, which GetPeriodEndTimestamp needs too.
  std::erase_if(resources, [this](const PeriodicResourceDto& resource) {
    try {
      if (resource.HasCycles()) GetPeriodicResourceSuffix(resource, 1);
      return false;
    } catch (const engine::Error& error) {
      ZelLog::Error("The periodic resource " + resource.resourceId + " is left out: " + error.Message());
      return true;
    }
  });
  _resources = ToDictionary(resources, &PeriodicResourceDto::resourceId);
  // Comes after _resources is filled, because IsOfOldCycle recognises ids by it.
  CleanAllOldPeriodicResources();
  for (const auto& [id, resource] : _resources) {
    // Picks up what was added under the plain id while nobody listened. It counts for the current
    // cycle, whenever it was received. The subscription follows afterwards, so it doesn't hear
    // this move.
    if (const int owned = _playerInventoryService->GetQuantity(id); owned > 0) {
      TransformToPeriodicResource(id, owned, nullptr);
    }
    _receipts.push_back(
        _playerInventoryService->RegisterToItemChange(id, {this, &PeriodicResourcesService::OnResourceReceived}));
  }
  co_return ServiceInitializationResponse::Success;
}

void PeriodicResourcesService::ResetService() { _receipts.clear(); }

// --- cycles ---

const PeriodicResourceDto* PeriodicResourcesService::Find(const std::string& resourceId) const {
  const auto found = _resources.find(resourceId);
  if (found != _resources.end()) return &found->second;
  ZelLog::Error("Couldn't find periodic resource with id " + resourceId);
  return nullptr;
}

// Offset 0 is the current cycle, 1 the next and -1 the previous one. UTC time is relabelled as
// local time without shifting it, so that both kinds go through the same calendar arithmetic;
// GetPeriodEndTimestamp has to undo this.
LocalTime PeriodicResourcesService::GetPeriodStartDate(const PeriodicResourceDto& resource, int offsetCycles) const {
  const LocalTime now =
      resource.isUtc ? LocalTime(_onlineDateService->UtcNow().time_since_epoch()) : _onlineDateService->Now();
  return resource.frequency.GetLastCycleStartDate(now, {}, offsetCycles);
}

std::string PeriodicResourcesService::GetPeriodicResourceSuffix(const PeriodicResourceDto& resource,
                                                                int offsetCycles) const {
  const LocalTime start = GetPeriodStartDate(resource, offsetCycles);
  switch (resource.frequency.Unit()) {
    case DateUnit::MILLISECONDS:
      return FormatDateAndTime(start);
    case DateUnit::DAYS:
      return FormatDateId(start);
    case DateUnit::WEEKS:
      return FormatWeekId(start);
    case DateUnit::MONTHS:
      return FormatMonthId(start);
    case DateUnit::YEARS:
      return FormatYearId(start);
    case DateUnit::NONE:
      break;
  }
  // Reached for NONE. AsyncInit provokes this on purpose to sort such resources out.
  throw engine::ArgumentOutOfRangeError("unit", "The periodic resource " + resource.resourceId + " has no unit");
}

// Empty for an unknown resource, and the plain id for one without cycles. Callers tell the cases
// apart by this.
std::string PeriodicResourcesService::GetPeriodicResourceId(const std::string& resourceId) const {
  const PeriodicResourceDto* resource = Find(resourceId);
  if (resource == nullptr) return {};
  return resource->HasCycles() ? resourceId + "_" + GetPeriodicResourceSuffix(*resource) : resourceId;
}

int PeriodicResourcesService::GetQuantity(const std::string& resourceId) const {
  const std::string id = GetPeriodicResourceId(resourceId);
  return id.empty() ? 0 : _playerInventoryService->GetQuantity(id);
}

int64_t PeriodicResourcesService::GetPeriodEndTimestamp(const std::string& resourceId) const {
  const PeriodicResourceDto* resource = Find(resourceId);
  if (resource == nullptr || !resource->HasCycles()) return -1;
  // A cycle ends where the next one starts. For a UTC resource the clock reading already is UTC
  // and only changes its type; a local one is converted by the date service.
  const LocalTime end = GetPeriodStartDate(*resource, 1);
  return ADateService::GetTimestampMillisecondsForDateUtc(resource->isUtc ? engine::UtcTime(end.time_since_epoch())
                                                                          : _onlineDateService->GetUtcDateAt(end));
}

// --- the inventory ---

bool PeriodicResourcesService::IsOfOldCycle(const std::string& resourceId) const {
  // With "chest" and "chest_big" both configured, "chest_big_2024-03-01" also starts with
  // "chest_". The rest, "big_2024-03-01", has another form than a day, so the search goes on to
  // the right resource. On 2024-03-07 the previous cycle is "2024-03-06": "2024-03-05" is old,
  // while the 6th and anything later stay. Ids in a form that no longer fits the configured unit
  // are kept as well.
  for (const auto& [id, resource] : _resources) {
    if (!resource.HasCycles() || !resourceId.starts_with(id + "_")) continue;
    const std::string_view cycle = std::string_view(resourceId).substr(id.size() + 1);
    const std::string previous = GetPeriodicResourceSuffix(resource, -1);
    if (HaveSameForm(cycle, previous)) return IsEarlier(cycle, previous);
  }
  return false;
}

void PeriodicResourcesService::CleanAllOldPeriodicResources() {
  // Collected first, because deleting while walking through the inventory would change what is
  // being walked.
  std::vector<std::string> old;
  for (const ResourceItem& item : _playerInventoryService->Inventory()) {
    if (IsOfOldCycle(item.resourceId)) old.push_back(item.resourceId);
  }
  const TransactionContext context("PeriodicResourcesService_CleanAllOldPeriodicResources");
  const SavedTogether save;
  for (const std::string& id : old) _playerInventoryService->DeleteResource(id, &context);
}

void PeriodicResourcesService::TransformToPeriodicResource(const std::string& resourceId, int quantity,
                                                           const TransactionContext* context) {
  const std::string periodicId = GetPeriodicResourceId(resourceId);
  // Nothing to move for an unknown resource or one without cycles, whose id is the plain one.
  if (periodicId.empty() || periodicId == resourceId) return;
  // Transfer keeps the reward and funnel id of the original change, so the move still belongs to
  // its flow. The new source is what OnResourceReceived recognises.
  const TransactionContext own =
      context != nullptr ? context->Transfer(SELF_CONTEXT) : TransactionContext(SELF_CONTEXT);
  const SavedTogether save;
  _playerInventoryService->AddQuantity(periodicId, quantity, &own);
  // Takes back from the plain id exactly what was passed on. This works for spending too: a change
  // of -3 to "chest" asks -3 of the day's resource and returns 3 to "chest".
  _playerInventoryService->AddQuantity(resourceId, -quantity, &own);
}

void PeriodicResourcesService::OnResourceReceived(const InventoryTransactionData& transaction) {
  // The withdrawal from the plain id is itself a change of that id. Without this test it would be
  // moved in turn, and that move again, without end.
  if (transaction.Context != nullptr && transaction.Context->Source() == SELF_CONTEXT) return;
  TransformToPeriodicResource(transaction.ResourceId, transaction.Quantity, transaction.Context);
}

// --- requirements ---

void PeriodicResourcesRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PeriodicResourcesRequirementController>(
          "Zelkor.PeriodicResourcesNS.PeriodicResourcesRequirementController")
      .Base<IRequirementController>();
}

void PeriodicResourcesRequirementController::OnDependenciesInitialized() {
  _periodicResourcesService = GetService<PeriodicResourcesService>();
  _playerInventoryService = GetService<PlayerInventoryService>();
  // The resource is another one in each cycle.
  _inventoryChanges = _playerInventoryService->RegisterToAnyItemChange(
      {this, &PeriodicResourcesRequirementController::OnAnyItemChanged});
}

// Stops listening before the base class is disposed of, so that no change arrives in between.
void PeriodicResourcesRequirementController::Dispose() {
  _inventoryChanges.Dispose();
  ARequirementController::Dispose();
}

// The end of the cycle goes along with the answer because the count starts anew at that moment
// without any change in the inventory to announce it. It is -1 for a resource without cycles.
RequirementValidity PeriodicResourcesRequirementController::GetValidity(
    const IntComparatorRequirementDto& requirement) {
  return requirement.Answer(requirement.IsValid(_periodicResourcesService->GetQuantity(requirement.key)),
                            _periodicResourcesService->GetPeriodEndTimestamp(requirement.key));
}

void PeriodicResourcesRequirementController::OnAnyItemChanged(const InventoryTransactionData& transaction) {
  NotifyRequirementsRefreshNeeded([&](const IntComparatorRequirementDto& requirement) {
    // The key "chest" has to match "chest_2024-03-07" as well as "chest". It also matches
    // "chest_big", which costs no more than a needless refresh.
    return transaction.ResourceId.starts_with(requirement.key);
  });
}

}  // namespace vantor
