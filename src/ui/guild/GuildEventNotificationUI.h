// Tells once a week that the guild fills a new safe, and leads to where stars are won.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class GuildSafeView;
class LocalizationText;
class Visual;

class GuildEventNotificationUI final : public Component {
  QORV_TYPE(GuildEventNotificationUI, Component)
 public:
  GuildEventNotificationUI();
  ~GuildEventNotificationUI() override;

  // --- Called by name ---
  void OnGoNowButtonClicked();
  void OnCloseButtonClicked();
  void Animator_OnRevealComplete() { m_revealComplete = true; }
  void Animator_OnHideComplete();

  void OnStarted() override;
  void OnFrame() override;

 private:
  // Set in the tree.
  Ref<Visual> m_titleText;
  Ref<LocalizationText> m_titleLT;
  Ref<GuildSafeView> m_guildSafeView;
  Ref<Animator> m_animator;

  bool m_revealComplete = false;
};

// Lies on something that is on with the buttons of the town. It opens the notice when the player has not heard of the
// running safe yet and nothing lies over his town.
class GuildEventNotifier final : public Component {
  QORV_TYPE(GuildEventNotifier, Component)
 public:
  void OnCreated() override;

 private:
  void OnGuildSafeUpdated();
};

}  // namespace qorv
