// Stands in for the hub of the guild until that can be shown: its head without a body.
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
  // Set in the tree.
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
