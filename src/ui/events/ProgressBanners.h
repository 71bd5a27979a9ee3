// Banners for completed missions, donated tokens, new live events and the guild's safe. Banners for progress in live
// events are in EventProgressBanners.h.
#pragma once

#include "foundation/types/Enums.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/events/ProgressNotificationUI.h"

namespace qorv {

class GuildSafe;
class LocalizationText;
class QorvEventInstance;
class ResourceShower;

class ProgressNotificationAchievementUI final : public ProgressNotificationUI {
  QORV_TYPE(ProgressNotificationAchievementUI, ProgressNotificationUI)
 public:
  using ProgressNotificationUI::Init;
  void Init(const AchievementData& a_data);
  void OnClicked();

 private:
  // Set by the .tree file.
  Ref<Visual> m_description;
  Ref<Sprite> m_defaultIconSprite;

  Ref<const AchievementData> m_data;
};

// Tokens donated to the player by guild members. Shows the name of the first donor.
class ProgressNotificationDonationUI final : public ProgressNotificationUI {
  QORV_TYPE(ProgressNotificationDonationUI, ProgressNotificationUI)
 public:
  using ProgressNotificationUI::Init;
  void Init(const DonationData& a_data);
  void OnFinishIntro() override;
  void OnClicked();  // shows all donors

 private:
  void ShowFirstDonor(const TokenRequest& a_request);
  void ShowCard(int32_t a_templateID);
  void SetGoalText(float a_current, int32_t a_goal, bool a_updateString);
  Routine CountCardsCR();

  // Set by the .tree file.
  Ref<Visual> m_progressText;
  Ref<Picture> m_progressBarImage;
  Ref<Visual> m_donatorText;
  Ref<Visual> m_donatorAmount;
  float m_animateTime = 1;

  Ref<const DonationData> m_data;
  int32_t m_donatorAmt = 0;
  Enums::RARITY m_rarity = Enums::RARITY::COMMON;
  int32_t m_cardIcon = 0;
};

class ProgressNotificationEventStartingUI final : public ProgressNotificationUI {
  QORV_TYPE(ProgressNotificationEventStartingUI, ProgressNotificationUI)
 public:
  using ProgressNotificationUI::Init;
  void Init(const EventStartingData& a_data);
  void OnClicked();

 private:
  Ref<QorvEventInstance> m_qorvEvent;
};

// Stars earned by the player fly into the progress bar of the guild's safe.
class ProgressNotificationGuildSafeUI final : public ProgressNotificationUI {
  QORV_TYPE(ProgressNotificationGuildSafeUI, ProgressNotificationUI)
 public:
  using ProgressNotificationUI::Init;
  ProgressNotificationGuildSafeUI();
  ~ProgressNotificationGuildSafeUI() override;
  void Init(const GuildSafeData& a_data);
  void OnFinishIntro() override {}

 private:
  void SetGoalText(float a_current, int32_t a_goal, bool a_updateString);
  void ShowStars(const GuildSafe& a_safe, float a_stars, bool a_updateString);
  Routine RunCR();
  Routine CountStarsCR();

  // Set by the .tree file.
  Ref<Visual> m_progressText;
  Ref<Picture> m_progressBarImage;
  Ref<Visual> m_tierText;
  Ref<LocalizationText> m_completeText;
  float m_animateTime = 0.5f;
  Ref<ResourceShower> m_resourceShower;
  Ref<Picture> m_starImage;

  int32_t m_queuedStars = 0;
  bool m_shouldAnimate = false;
  bool m_showerComplete = false;
  bool m_progressComplete = false;
};

}  // namespace qorv
