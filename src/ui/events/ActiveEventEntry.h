// Shows a live event: its title, remaining time and best reward, and buttons for its shop and booster. Used for the
// rows in the list of events, and as the base class of the details panels.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class AcceleratorPopupUI;
class ActiveEventsUI;
class Animator;
class Button;
class FadeGroup;
class Label;
class Picture;
class QorvEventBooster;
class QorvEventInstance;
class QorvEventMarketComponentInstance;
class QorvEventTemplate;
class SafeTemplate;
class Shadow;

class ActiveEventEntry : public Component {
  QORV_TYPE(ActiveEventEntry, Component)
 public:
  static constexpr const char* IS_COMING_SOON_PARAM = "bIsComingSoon";
  static constexpr const char* IS_GRACE_PERIOD_PARAM = "bIsGracePeriod";
  static constexpr const char* HAS_REWARD_PARAM = "bHasReward";

  ActiveEventEntry();
  ~ActiveEventEntry() override;

  Event<ActiveEventEntry*> del_OnDetailsShown;

  // Overrides must call these. a_parentUI may be null. Init calls RefreshView before an override of Init has set up its
  // own data.
  virtual void Init(Ref<QorvEventInstance> a_instance, ActiveEventsUI* a_parentUI);
  virtual void RefreshView();
  virtual void Clear();
  virtual void OnShopButtonClicked();

  QorvEventInstance* EventInstance() const;  // may be null
  // The event's first market, from the current event data; may be null.
  QorvEventMarketComponentInstance* MarketComponentInstance() const;
  bool EventHasUnclaimedRewards() const;
  void RemoveRewardsAvailableBanner();

  void RevealDetails();
  void RevealDetails(bool a_loadMap);
  void OnArsenalButtonClicked();
  void OnAcceleratorButtonClicked();
  void FinishedRevealAnimation() {}

  // Subclasses that override these must call them.
  void OnEnabled() override;
  void OnFrame() override;

 protected:
  void UpdateTime();
  // The booster's factor for the progress of activities; 1 while the event is not boosted.
  FixedValue ActivityMultiplier() const;

  Ref<QorvEventInstance> m_eventInstance;
  Ref<ActiveEventsUI> m_activeEventsUI;
  Ref<QorvEventBooster> m_booster;
  bool m_isInGracePeriod = false;

 private:
  const QorvEventTemplate* Content() const;  // may be null
  bool CanBuyInMarket() const;
  void UpdateTimeOnceASecond(bool a_isActive);
  void ShowWhatIsLeft();
  void LeaveGracePeriod();
  void UpdateAcceleratorButton();
  void UpdateShopButtonStyle();
  void RefreshBestRewardView();
  Ref<SafeTemplate> FindBestReward() const;  // may be null
  void SetBestReward(const SafeTemplate& a_safe);
  bool AddBestToken(const SafeTemplate& a_safe);

  // Set by the .tree file. Most may be null.
  Ref<Animator> m_animator;
  Ref<Picture> m_portrait;
  Ref<SceneObject> m_newGO;
  Ref<SceneObject> m_rewardBadge;
  Ref<FadeGroup> m_baseCanvasGroup;
  bool m_showEventCurrency = false;  // true for details panels: ActiveEventsUI shows the event's currency and 3D model
  bool m_isMainMenuView = false;     // true for rows of the list: the row is removed after the event's grace period
  Ref<SceneObject> m_unitTokenAttach;
  Ref<Label> m_titleText;
  Ref<Label> m_description;
  Ref<Label> m_timeLeftText;
  Ref<Button> m_detailsButton;
  Ref<SceneObject> m_bestRewardGO;
  Ref<Picture> m_BestRewardIcon;
  int32_t m_tokenRewardEntryTID = 0;
  int32_t m_blockTokenRewardEntryTID = 0;
  float m_tokenRewardEntryScale = 1;
  Ref<Button> m_acceleratorButton;
  Ref<SceneObject> m_accelatorActivatedGO;
  Ref<SceneObject> m_shopButtonGO;
  Ref<Picture> m_shopButtonIcon;
  Ref<Picture> m_shopButtonPanelImage;
  Ref<Shadow> m_shopButtonTextOutline;
  Ref<Label> m_overText;

  Ref<AcceleratorPopupUI> m_acceleratorPopupUI;  // null until it is first opened
  float m_timer = 1;                             // seconds since the remaining time was last updated
};

}  // namespace qorv
