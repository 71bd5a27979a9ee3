// One live event: what it is called, how long it lasts, its best reward and the ways to its shop and booster. A row in
// the list of events, and the base of the panels that show the details of one kind of event.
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

  // Subclasses call those of the base first. a_parentUI may be none. Init calls RefreshView before a subclass knows its
  // own part of the event.
  virtual void Init(Ref<QorvEventInstance> a_instance, ActiveEventsUI* a_parentUI);
  virtual void RefreshView();
  virtual void Clear();
  virtual void OnShopButtonClicked();

  QorvEventInstance* EventInstance() const;  // may be none
  // The first one of the event, as it stands now; may be none.
  QorvEventMarketComponentInstance* MarketComponentInstance() const;
  bool EventHasUnclaimedRewards() const;
  void RemoveRewardsAvailableBanner();

  void RevealDetails();
  void RevealDetails(bool a_loadMap);
  void OnArsenalButtonClicked();
  void OnAcceleratorButtonClicked();
  void FinishedRevealAnimation() {}

  // Subclasses that have these hooks too call these.
  void OnEnabled() override;
  void OnFrame() override;

 protected:
  void UpdateTime();
  // What activities are worth: that of the booster while the event is boosted, else 1.
  FixedValue ActivityMultiplier() const;

  Ref<QorvEventInstance> m_eventInstance;
  Ref<ActiveEventsUI> m_activeEventsUI;
  Ref<QorvEventBooster> m_booster;
  bool m_isInGracePeriod = false;

 private:
  const QorvEventTemplate* Content() const;  // of the event; may be none
  void UpdateTimeOnceASecond(bool a_isActive);
  void LeaveGracePeriod();
  void UpdateAcceleratorButton();
  void UpdateShopButtonStyle();
  void RefreshBestRewardView();
  Ref<SafeTemplate> FindBestReward() const;  // may be none
  void SetBestReward(const SafeTemplate& a_safe);
  bool AddBestToken(const SafeTemplate& a_safe);

  // Set in the tree; most may be missing.
  Ref<Animator> m_animator;
  Ref<Picture> m_portrait;
  Ref<SceneObject> m_newGO;
  Ref<FadeGroup> m_baseCanvasGroup;
  bool m_showEventCurrency = false;  // a panel with details: the screen shows the currency and the model of its event
  bool m_isMainMenuView = false;     // a row of the list: it goes with its event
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

  Ref<AcceleratorPopupUI> m_acceleratorPopupUI;  // none before it was opened
  float m_timer = 1;                             // seconds since the time was written
};

}  // namespace qorv
