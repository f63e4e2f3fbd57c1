/*
 * Declares a scene component with commands that read and change purchase data through the purchase
 * service.
 */
#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class IAPService;

// Developer commands for purchases.
class IAPManagerDebug : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override { StartRoutine(&IAPManagerDebug::Initialize).Forget(); }

  void ResetIAPSave();
  engine::Task<> RestorePurchases();
  void AddTotalIAPAmount();
  void LogTotalIAPAmount();
  float TotalIapAmount() const;
  void SetTotalIapAmount(float usd);

 private:
  engine::Task<> Initialize();

  // Set by Initialize, which runs as a routine from OnStart, so it isn't there yet when OnStart
  // returns.
  engine::Ref<IAPService> _iapService;
  float amountToAdd = 0;
};

}  // namespace vantor
