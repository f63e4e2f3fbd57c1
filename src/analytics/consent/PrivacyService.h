#pragma once

#include "core/services/Service.h"
#include "engine/scene/Component.h"

namespace vantor {

class AnalyticsService;

// What the user has told the system about tracking. Negative: nobody knows.
ENGINE_ENUM(PrivacyUserConsent, NativeError = -3, EngineError, NotSubmitted, NotDetermined, Restricted, Denied,
            Authorized);

// Has the system ask whether the game may track the player, once he has answered the game's own questions.
class PrivacyService : public engine::Shared,
                       public IService,
                       public IServiceWithDependencies,
                       public IUserInteractiveService,
                       public IServiceTimeoutOverride {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // Asks the system each time.
  PrivacyUserConsent GetUserConsent() const;
  // Whether the player wants little tracking, as far as the game knows.
  bool IsUserLat() const;

 private:
  bool _isStarted = false;
  engine::Ref<engine::SceneObject> _privacyCommand;
};

// A command of the developer tools.
class PrivacyCommand : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void ShowPrivacyManifest();
};

}  // namespace vantor
