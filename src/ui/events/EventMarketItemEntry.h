// An item in an event's shop, with its price. Items that contain tokens or crystals show their contents before the
// purchase; all others are bought with one tap.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class ActiveEventsUI;
class Button;
class LocalizationText;
class LogSubSystem;
class LootTableRewards;
class Picture;
class QorvEventMarketComponentInstance;
class QorvEventMarketItemTemplate;
class SafeTemplate;
class Shadow;
class Visual;

class EventMarketItemEntry final : public Component {
  QORV_TYPE(EventMarketItemEntry, Component)
 public:
  static LogSubSystem& SubSys;

  EventMarketItemEntry();
  ~EventMarketItemEntry() override;

  // False for items that are sold out, locked or too expensive, and for tokens that the player needs no more.
  static bool CanBuy(const QorvEventMarketComponentInstance& a_market, const QorvEventMarketItemTemplate& a_item);

  Event<EventMarketItemEntry*> del_OnDetailsShown;

  void OnCreated() override;
  void Init(ActiveEventsUI* a_parentUI);
  void SetItemData(Ref<QorvEventMarketItemTemplate> a_item);
  // Returns the market from the current event data. If it is no longer there, returns the one that was set, or null.
  QorvEventMarketComponentInstance* MarketComponentInstance() const;
  void SetMarketComponentInstance(Ref<QorvEventMarketComponentInstance> a_market);
  void SetCurrencyIcon(int32_t a_tid);
  void SetLockState(bool a_isUnlocked);
  void RefreshView();
  void Clear();

  void PurchaseItem();
  void ShowMeteorBuyDetails();
  void CancelPurchaseFromDetails();
  bool ProcessCollectedLootTableRewards(const Ref<LootTableRewards>& a_rewards);

  // Both are called when the item is tapped.
  void OnClicked();
  void OnPurchaseButtonClicked();

  int32_t tierIndex = 0;  // index of its section

 private:
  Ref<SafeTemplate> Safe() const;  // may be null
  bool IsLimitReached() const;
  Vector3 PlaceOfPrice() const;

  // Set by the .tree file.
  Ref<Button> m_backgroundButton;
  Ref<Picture> m_background;
  Ref<Picture> m_gradientImage;
  Ref<Visual> m_titleText;
  Ref<Visual> m_amountText;  // only for items that always contain the same amount of one resource
  Ref<Picture> m_portrait;
  Ref<SceneObject> m_soldOutGO;
  Ref<SceneObject> m_costGO;
  Ref<SceneObject> m_lockedGO;
  Ref<Picture> m_costIcon;
  Ref<Visual> m_cost;
  Ref<Shadow> m_costTextOutline;
  Color m_cantAffordColor{1, 1, 1, 1};
  Color m_cantAffordOutlineColor{1, 0, 0, 1};
  Ref<LocalizationText> m_cannotAffordLT;
  Ref<LocalizationText> m_lockedLT;
  Ref<Visual> m_soldOutText;
  Ref<LocalizationText> m_soldOutLT;
  Ref<LocalizationText> m_soldOutTodayLT;
  Ref<LocalizationText> m_uselessLT;  // the item has only tokens that the player needs no more

  Ref<QorvEventMarketItemTemplate> m_eventMarketItemData;
  Ref<QorvEventMarketComponentInstance> m_market;
  Ref<ActiveEventsUI> m_activeEventsUI;
  Enums::RARITY m_rarity = Enums::RARITY::COMMON;
  int32_t m_currencySprite = 0;
  bool m_isUnlocked = true;
};

}  // namespace qorv
