// The badge on the town's button for friends and guild: a plain one when something waits there, or the number of tokens
// that are asked for, or of messages in the guild's chat.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class ImageSwapper;
class Label;
class Rim;

class SocialNotificationView final : public Component {
  QORV_TYPE(SocialNotificationView, Component)
 public:
  SocialNotificationView();
  ~SocialNotificationView() override;

  void CheckForNotifications();
  void ScreenOpened(bool /*a_opened*/) { CheckForNotifications(); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  enum Look : int32_t { Plain, TokenRequests, GuildMessages };  // images of the background
  void Show(bool a_shown, Look a_look = Plain, int32_t a_count = 0);

  // Set in the tree.
  Ref<ImageSwapper> m_BG;
  Ref<Label> m_numText;
  Ref<Rim> m_numTextOutline;
  Color numTextOutlineNormal{0, 0, 0, 1};
  Color numTextOutlineGuildMsgs{0, 0, 0, 1};
};

}  // namespace qorv
