// The badge on the town's button for friends and guild. It is plain, or displays the number of token requests or of
// unread messages in the guild chat.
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

 private:
  enum Look : int32_t { Plain, TokenRequests, GuildMessages };  // indexes of the background images
  void Show(bool a_shown, Look a_look = Plain, int32_t a_count = 0);

  // Set by the .tree file.
  Ref<ImageSwapper> m_BG;
  Ref<Label> m_numText;
  Ref<Rim> m_numTextOutline;
  Color numTextOutlineNormal{0, 0, 0, 1};
  Color numTextOutlineGuildMsgs{0, 0, 0, 1};
};

}  // namespace qorv
