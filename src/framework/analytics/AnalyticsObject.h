#pragma once

#include "engine/base/Shared.h"
#include "framework/analytics/AnalyticsContext.h"

// What the analytics centre carries to the providers. Items that wait are stored, by the names of their fields.
namespace vantor {

// A name with parameters, which are texts.
class AnalyticsObject : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::string& Id() const { return _id; }
  const std::string& Key() const { return _key; }
  ParametersList& Parameters() { return _parameters; }
  const ParametersList& Parameters() const { return _parameters; }
  // Remarks beside the parameters, for providers that sort by them. Their names stay as they are.
  ParametersList& Attributes() { return _attributes; }
  const ParametersList& Attributes() const { return _attributes; }
  float RealTimeSinceStartup() const { return _realTimeSinceStartup; }  // when it was made
  bool HasBeenNormalized() const { return _hasBeenNormalized; }

  // Brings all names into lower snake case, and gives events their id as a parameter.
  void Normalize(bool addEventId);

  std::string GetParametersString() const;
  virtual std::string ToString() const = 0;

 protected:
  AnalyticsObject() = default;
  // Counts how often the name occurred since the game was installed.
  AnalyticsObject(std::string eventName, const AnalyticsContext& context);
  std::string TextWith(std::string_view kind, std::string_view details) const;

 private:
  std::string _key;
  ParametersList _parameters, _attributes;
  std::string _id;
  float _realTimeSinceStartup = 0;
  bool _hasBeenNormalized = false;
};

class UserEvent : public AnalyticsObject {
 public:
  static void Describe(engine::TypeBuilder& type);
  UserEvent() = default;
  UserEvent(std::string eventName, float eventValue, const AnalyticsContext& context);

  float EventValue() const { return _eventValue; }
  // Another event with the same id, which can get parameters of its own.
  engine::Ptr<UserEvent> Clone() const;
  std::string ToString() const override;

 private:
  float _eventValue = 0;
};

// A purchase in a store.
struct IapRevenue {
  static void Describe(engine::TypeBuilder& type);

  std::string transactionId, orderId, funnelId, productId, source;
  double unitPrice = 0;
  int quantity = 0;
  std::string currency;           // its code
  bool s2sAdjustRevenue = false;  // the attribution provider hears of the revenue from the server
  float revenueMultiplierAdjustFirebase = 1;
  float revenue = 0;
  float iapLtv = 0;  // what the player has paid in all

  double Price() const { return unitPrice * quantity; }
};

class IapRevenueEvent : public UserEvent, public IapRevenue {
 public:
  static void Describe(engine::TypeBuilder& type);
  IapRevenueEvent() = default;
  IapRevenueEvent(IapRevenue purchase, const AnalyticsContext& context);
  std::string ToString() const override;
};

// What an advertisement brought.
struct AdRevenue {
  static void Describe(engine::TypeBuilder& type);

  std::string mediationName;
  double revenue = 0;
  std::string currency, networkName, adUnitIdentifier, placement;
};

class AdRevenueEvent : public UserEvent, public AdRevenue {
 public:
  static void Describe(engine::TypeBuilder& type);
  AdRevenueEvent() = default;
  AdRevenueEvent(std::string eventName, AdRevenue ad, const AnalyticsContext& context);
  std::string ToString() const override;
};

// Something that the attribution provider counts, by its token there.
class ConversionEvent : public UserEvent {
 public:
  static void Describe(engine::TypeBuilder& type);
  ConversionEvent() = default;
  ConversionEvent(std::string adjustEventToken, std::string eventName, const AnalyticsContext& context);

  const std::string& AdjustEventToken() const { return _adjustEventToken; }
  const std::string& EventName() const { return _eventName; }
  std::string ToString() const override;

 private:
  std::string _adjustEventToken, _eventName;
};

// What is known of the player: one parameter for each property.
class UserProperties : public AnalyticsObject {
 public:
  static void Describe(engine::TypeBuilder& type);
  UserProperties() : AnalyticsObject("user_properties", {}) {}
  std::string ToString() const override;
};

}  // namespace vantor
