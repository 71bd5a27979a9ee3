#include "ui/guild/GuildLoadingView.h"

#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(GuildLoadingView) {
  QORV_FIELDS(m_titleText, m_guildsTabTitleText, m_closeFriendsTabTitleText, m_friendsTabTitleText,
              m_mailboxTabTitleText, m_titleLT);
}

GuildLoadingView::GuildLoadingView()
    : m_guildsTabTitleLT(New<LocalizationText>("Guild", "GuildsTitle")),
      m_closeFriendsTabTitleLT(New<LocalizationText>("CloseFriends", "CloseFriendsTitle")),
      m_friendsTabTitleLT(New<LocalizationText>("PlayerInfo", "Friends")),
      m_mailboxTabTitleLT(New<LocalizationText>("PlayerInfo", "Inbox")) {}
GuildLoadingView::~GuildLoadingView() = default;

void GuildLoadingView::OnStarted() {
  UIUtils::SetText(m_titleText, m_titleLT);
  UIUtils::SetText(m_guildsTabTitleText, m_guildsTabTitleLT);
  UIUtils::SetText(m_closeFriendsTabTitleText, m_closeFriendsTabTitleLT);
  UIUtils::SetText(m_friendsTabTitleText, m_friendsTabTitleLT);
  UIUtils::SetText(m_mailboxTabTitleText, m_mailboxTabTitleLT);
}

}  // namespace qorv
