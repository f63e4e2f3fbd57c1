#pragma once

#include "core/services/Service.h"
#include "engine/content/DataAsset.h"
#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class DataCacheLocal;
class NavigationEventsService;
class UIService;

// How the player answers when he is asked to rate the game.
ENGINE_ENUM(MESSAGE_STATE, OK, YES, NO, RATED, REMIND, DECLINED, CLOSED, NOT_SHOWN);

// The settings asset "ZelkorServices/UX/Rating".
class RatingSettings : public engine::DataAsset {
 public:
  static constexpr const char* ADDRESS = "ZelkorServices/UX/Rating";
  static void Describe(engine::TypeBuilder& type);
  std::string storeHost;  // of the store's web pages
};

struct AndroidPopUpOptions {
  std::string appLink;  // without one, the page of this game in the store
  std::string title = "Like the Game?";
  std::string message = "Rate US";
  std::string rate = "Rate Now";
  std::string remind = "Ask me later";
  std::string declined = "No, thanks";
};

// Asks the player to rate the game in the store: at most once in a session, and never again once he did or declined. A
// game without a page in a store doesn't ask.
class RatingPopUpService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* ALREADY_RATED_CACHE_KEY = "alreadyRatedApp";
  static constexpr const char* ANALYTICS_POPUP_ID = "rating";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _alreadyShownThisSession = false; }

  // The location is for analytics. Answers NOT_SHOWN when he isn't asked.
  engine::Task<MESSAGE_STATE> ShowRatePopUp(std::string location, AndroidPopUpOptions options = {});
  bool HasAlreadyRated() const;

 private:
  engine::Ref<DataCacheLocal> _dataCache;
  engine::Ref<NavigationEventsService> _navigationEvents;
  engine::Ref<UIService> _uiService;
  bool _alreadyShownThisSession = false;
};

}  // namespace vantor
