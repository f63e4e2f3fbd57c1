#pragma once

namespace vantor {

class AnalyticsContext;

// Implemented by the service that knows how far the run is, which belongs to every offer of an ad.
class IAdContext {
 public:
  // What that service has to say; nothing without one.
  static void AddTo(AnalyticsContext& parameters);
  virtual void AddContextForAd(AnalyticsContext& parameters) const = 0;

 protected:
  ~IAdContext() = default;
};

}  // namespace vantor
