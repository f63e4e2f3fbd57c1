#pragma once

#include "inventory/requirements/RequirementValidity.h"
#include "shop/offers/MarketModuleDto.h"

// What the shop shows now. The service replaces these records when that changes; who shows old ones may keep them.
namespace vantor {

class MarketOfferData : public IListItemModel {
 public:
  MarketOfferData(MarketOfferDto dto, std::string displayRequirementId, vantor::RequirementValidity validity,
                  std::vector<MarketOfferContentDto> content, std::vector<engine::Ptr<MarketOfferPriceDto>> prices)
      : Dto(std::move(dto)),
        DisplayRequirementId(std::move(displayRequirementId)),
        Content(std::move(content)),
        Prices(std::move(prices)),
        RequirementValidity(std::move(validity)) {}
  const std::string& Id() const override { return Dto.id; }

  const MarketOfferDto Dto;
  const std::string DisplayRequirementId;  // decides whether players see the offer, its schedule included
  const std::vector<MarketOfferContentDto> Content;
  const std::vector<engine::Ptr<MarketOfferPriceDto>> Prices;
  vantor::RequirementValidity RequirementValidity;  // the last answer of the requirement
};
using MarketOffers = std::vector<engine::Ptr<MarketOfferData>>;

class MarketSubSectionData : public IListItemModel {
 public:
  MarketSubSectionData(MarketSubSectionDto dto, MarketOffers offers) : Dto(std::move(dto)), Offers(std::move(offers)) {}
  const std::string& Id() const override { return Dto.id; }

  const MarketSubSectionDto Dto;
  const MarketOffers Offers;  // at least one
};

class MarketSectionData : public IListItemModel {
 public:
  using SubSectionList = std::vector<engine::Ptr<MarketSubSectionData>>;
  MarketSectionData(MarketSectionDto dto, SubSectionList subSections)
      : Dto(std::move(dto)), SubSections(std::move(subSections)) {}
  const std::string& Id() const override { return Dto.id; }

  const MarketSectionDto Dto;
  const SubSectionList SubSections;  // at least one
};

}  // namespace vantor
