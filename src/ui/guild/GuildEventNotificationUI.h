// Informs the player once a week that the guild safe has started, with a button that opens the world map.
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

  // --- Called by name from .tree and .graph files ---
  void OnGoNowButtonClicked();
  void OnCloseButtonClicked();
  void Animator_OnRevealComplete() { m_revealComplete = true; }
  void Animator_OnHideComplete();

  void OnStarted() override;
  void OnFrame() override;

 private:
  // Set by the .tree file.
  Ref<Visual> m_titleText;
  Ref<LocalizationText> m_titleLT;
  Ref<GuildSafeView> m_guildSafeView;
  Ref<Animator> m_animator;

  bool m_revealComplete = false;
};

// Opens GuildEventNotificationUI if the player has not seen it for the current guild safe and nothing covers the town.
// Must be on an object that is active while the town's buttons are visible.
class GuildEventNotifier final : public Component {
  QORV_TYPE(GuildEventNotifier, Component)
 public:
  void OnCreated() override;

 private:
  void OnGuildSafeUpdated();
};

}  // namespace qorv
