// Placeholder for GuildChatView while it is loading: shows only the titles.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;
class Visual;

class GuildLoadingView final : public Component {
  QORV_TYPE(GuildLoadingView, Component)
 public:
  GuildLoadingView();
  ~GuildLoadingView() override;
  void OnStarted() override;

 private:
  // Set by the .tree file.
  Ref<Visual> m_titleText;
  Ref<Visual> m_guildsTabTitleText;
  Ref<Visual> m_closeFriendsTabTitleText;
  Ref<Visual> m_friendsTabTitleText;
  Ref<Visual> m_mailboxTabTitleText;
  Ref<LocalizationText> m_titleLT;

  Ref<LocalizationText> m_guildsTabTitleLT;
  Ref<LocalizationText> m_closeFriendsTabTitleLT;
  Ref<LocalizationText> m_friendsTabTitleLT;
  Ref<LocalizationText> m_mailboxTabTitleLT;
};

}  // namespace qorv
