/*
 * Offers commands to inspect and change the purchase state while the game runs, exposed by name
 * through Describe. Initialize waits for the purchase service and either keeps this component's
 * owner for good or destroys it. The commands pass their work on to the service and write the
 * outcome to the log, so they need Initialize to have found it.
 */
#include "shop/purchases/IAPManagerDebug.h"

#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "shop/purchases/IAPService.h"

namespace vantor {

using engine::Format;

namespace {

constexpr const char* kEmitter = "IAPService";

}  // namespace

void IAPManagerDebug::Describe(engine::TypeBuilder& type) {
  type.Class<IAPManagerDebug>("Zelkor.IAP.IAPManagerDebug")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("amountToAdd", &IAPManagerDebug::amountToAdd)
      .Option("ExposeField")
      .Property("TotalIapAmount", &IAPManagerDebug::TotalIapAmount, &IAPManagerDebug::SetTotalIapAmount)
      .Option("ExposeProperty")
      .Operation("ResetIAPSave", &IAPManagerDebug::ResetIAPSave)
      .Option("ExposeMethod")
      .Operation("RestorePurchases", &IAPManagerDebug::RestorePurchases)
      .Option("ExposeMethod")
      .Operation("AddTotalIAPAmount", &IAPManagerDebug::AddTotalIAPAmount)
      .Option("ExposeMethod")
      .Operation("LogTotalIAPAmount", &IAPManagerDebug::LogTotalIAPAmount)
      .Option("ExposeMethod");
}

engine::Task<> IAPManagerDebug::Initialize() {
  const ServicesManager& services = ServicesManager::Instance();
  // The wait ends on failure as well as on success, so whether the service is there is asked only
  // afterwards.
  co_await engine::Until([&] { return services.GetServiceStatus<IAPService>() != ServiceStatus::IN_PROGRESS; });
  _iapService = services.TryGetService<IAPService>();
  if (_iapService) {
    engine::SceneWorld::Current().KeepForever(Owner());
  } else {
    engine::LogWarning("Destroying IAPManagerDebug, IAPService failed to init!");
    // Without the service no command could work, as they use _iapService without a check.
    Destroy(&Owner());
  }
}

void IAPManagerDebug::ResetIAPSave() { _iapService->DeleteData(); }

engine::Task<> IAPManagerDebug::RestorePurchases() {
  const RestoreResponse response = co_await _iapService->RestorePurchases();
  if (!response.Success()) {
    ZelLog::Error(kEmitter, "[IAPManagerDebug] RestorePurchases() failed");
    co_return;
  }
  std::string ids;
  // The comma goes before each id but the first: A and B give "A,B", and an empty list gives an
  // empty text.
  for (const auto& purchase : response.purchasesData) ids += (ids.empty() ? "" : ",") + purchase->productId;
  ZEL_LOG(INFO, kEmitter, "[IAPManagerDebug] RestorePurchases(): " + ids);
}

void IAPManagerDebug::AddTotalIAPAmount() {
  // The increase comes before the log line, which reads the total anew.
  _iapService->IncreaseIapLtv(amountToAdd);
  ZEL_LOG(INFO, kEmitter, Format("[IAPCheats] IAP Total amount: {0}, added {1}", TotalIapAmount(), amountToAdd));
}

void IAPManagerDebug::LogTotalIAPAmount() {
  ZEL_LOG(INFO, kEmitter, Format("[IAPCheats] IAP Total amount: {0}", TotalIapAmount()));
}

float IAPManagerDebug::TotalIapAmount() const { return _iapService->GetIapLtv(); }

void IAPManagerDebug::SetTotalIapAmount(float usd) {
  // Read before the change, since the old total can't be had from the service afterwards.
  const float before = TotalIapAmount();
  _iapService->SetIapLtv(usd);
  ZEL_LOG(INFO, kEmitter, Format("[IAPCheats] IAP Total amount changed from {0} to {1}", before, usd));
}

}  // namespace vantor
