#pragma once

#include "core/services/Service.h"
#include "framework/tokens/Tokens.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Switches all input off while somebody holds a token, such as during a switch of scenes.
class InputBlockerService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { tokenFactory.Clear(); }

  // Until the token is disposed; a TokenHold does that on every way out of a function.
  engine::Ptr<IToken> Block() { return tokenFactory.RequestToken(); }

 private:
  static void SwitchInput(bool isBlocked);
  TokenFactory tokenFactory{&SwitchInput};
};

}  // namespace vantor
