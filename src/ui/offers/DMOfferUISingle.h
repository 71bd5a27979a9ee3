// The screen with one offer: what it holds, its price, and one button that buys it. What was bought is opened on it
// piece by piece. The screens with several offers open it for the details of one.
#pragma once

#include <functional>
#include <string>

#include "ui/offers/DMOfferUI.h"

namespace qorv {

class DMOfferDisplayData;
class Item;

class DMOfferUISingle : public DMOfferUI {
  QORV_TYPE(DMOfferUISingle, DMOfferUI)
 public:
  static Event<> OnCollectItems;  // what was bought is taken along: every offer screen closes

  DMOfferUISingle();
  ~DMOfferUISingle() override;

  // The first offer of the group. a_onBeginAnimateClose: when it closes and nothing was bought; may be none.
  // a_buyState: the offer is for sale; else it was bought already.
  using DMOfferUI::Init;
  virtual void Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback,
                    std::function<void()> a_onBeginAnimateClose, bool a_openedFromShop, bool a_buyState);
  void Init(Item& a_item, DMOfferGroup& a_group, std::function<void()> a_closedCallback,
            std::function<void()> a_onBeginAnimateClose, bool a_openedFromShop, bool a_buyState);
  void SetTitles(const std::string& a_title, const std::string& a_subTitle);

  void OnActionButton();
  using DMOfferUI::BuyOffer;
  void BuyOffer(QorvCatalogStoreItem& a_storeItem) override;
  void ShowFX(bool a_show);  // the animation calls it

 protected:
  virtual void CreateUnitOrTowerDisplay(const DMOfferDisplayData& a_data);
  virtual void UpdateLayout();
};

}  // namespace qorv
