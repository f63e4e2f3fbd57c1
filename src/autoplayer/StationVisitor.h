#pragma once

#include <set>
#include <string>

#include "engine/base/Testing.h"

namespace vantor {

class MarketOfferData;
class MarketOfferPriceDto;

// A thrifty player between his runs. He takes what is his from missions and shop, opens every chest that he has a key
// for, wears the best, and buys steps of the road and levels of gear, the cheapest first.
class StationVisitor {
 public:
  // Answers how many steps, levels and chests he bought. Each ad that pays for something is one less.
  int Visit(engine::TestApp& app, int& ads);
  void Meet(const std::string& what) { _news += _known.insert(what).second ? 1 : 0; }
  const std::set<std::string>& Known() const noexcept { return _known; }
  // How many things he met for the first time since the last call.
  int TakeNews() { return std::exchange(_news, 0); }

 private:
  void TakeMissionRewards();
  int Shop(engine::TestApp& app, int& ads);
  void Buy(engine::TestApp& app, const engine::Ptr<MarketOfferData>& offer,
           const engine::Ptr<MarketOfferPriceDto>& price);
  void WearTheBest();
  bool Improve();

  std::set<std::string> _known;
  int _news = 0;
};

}  // namespace vantor
