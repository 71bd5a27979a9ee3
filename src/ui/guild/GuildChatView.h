// The hub of the player's guild: its card and its chat, tokens that members ask for and give, and the ways to its
// members, its safe, and the screens of friends and mail. The town HUD opens it.
#pragma once

#include <cstdint>

#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class PvPBandTemplate;
class TokenRequest;

class GuildChatView final : public QorvBaseUI {
  QORV_TYPE(GuildChatView, QorvBaseUI)
 public:
  static constexpr int32_t DONATION_ACHIEVEMENT_GROUP_ID = 12;

  GuildChatView();
  ~GuildChatView() override;

  static Event<bool> OnOpened;              // false: closed
  static DateTime LastOpenTime;             // the player is not told of tokens that were asked for earlier
  static bool Preloading;                   // made ahead of being shown
  static int32_t numDonationNotifications;  // as CanDonateTokens has counted them

  static GuildChatView* Instance();  // the open one; may be none

  // --- Tokens; also without an open hub ---
  static bool CanRequestTokens();
  static bool CanDonateTokens();  // somebody asks for what the player could give
  static bool ShouldNotifyPlayerAboutRequest(const TokenRequest& a_request, int32_t a_dailyDonateTotal,
                                             const PvPBandTemplate& a_currentBandTemplate);

  void PlayRevealAnim(bool a_playerShowAnim);
  void CloseButtonClicked(bool a_playExitAnim);
  void ShowGuildMembersView();
  void UpdateMembershipRequestsCount();

  // --- Its buttons ---
  void OnShowMembersButtonClicked();
  void OnGuildSafeInfoButtonClicked();
  void ShowGuildSearchView();
  void ShowEditGuildView();
  void OnFriendsPanelButton();
  void OnCloseFriendsPanelButton();
  void OnMailboxPanelButton();
  void OnRequestTokensButtonClicked();
  void ScrollToFirstActive();  // to a request that the player has not seen yet
  void OnSendClicked();
  void OnComposeComplete();
  void ScrollToBottom();
};

}  // namespace qorv
