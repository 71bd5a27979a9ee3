/*
 * Gives the player actions their type descriptions, all under the same actions namespace. An
 * action described without QORV_FIELDS lists no data of its own, so its type is the whole message.
 * The constructor and destructor of SyncTutorialResults are also defined here, where the
 * ResultList header is included.
 */
#include "net/server_actions/PlayerActions.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv {

QORV_DESCRIBE(MarkTutorialCompleteAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_id);
}
QORV_DESCRIBE(SyncTutorialResults) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_tutorialID, m_results);
}
// Lists no ID, unlike MarkTutorialCompleteAction, so it can stand for one tutorial only.
QORV_DESCRIBE(MoveModeTutorialCompleteAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(MarkMoveModeLevelSeenAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_level);
}
QORV_DESCRIBE(MarkStoreAsViewedAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(MarkCanRequestPNAction) {
  type.Namespace(c_actionsNamespace);
}
// The members of this and several later actions have no m_ prefix; they must be listed exactly as
// the header declares them.
QORV_DESCRIBE(MarkRequestedPNAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(Requested);
}
QORV_DESCRIBE(MarkPNEnabledAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(Enabled);
}
QORV_DESCRIBE(UpdatePNFilters) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(PNFilters);
}
// Lists just a flag; the filter strings themselves go in UpdatePNFilters.
QORV_DESCRIBE(ConvertedPNFilters) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(ConvertedData);
}
QORV_DESCRIBE(UpdateViewedDMOffers) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(ViewedDMOffers);
}
QORV_DESCRIBE(UpdateViewedAchievements) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(ViewedAchievements);
}
QORV_DESCRIBE(UpdatePurchasedDMOffers) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(OfferPurchaseData);
}
QORV_DESCRIBE(SetActiveChatChannelAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_channelName);
}
// Uses the same member name as NewspaperLastSeenAction, so the type is what keeps the two times
// apart.
QORV_DESCRIBE(GuildSafeAlertSeenAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_lastSeenTime);
}
QORV_DESCRIBE(NewspaperLastSeenAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_lastSeenTime);
}
QORV_DESCRIBE(StoreAnalyticsAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_data);
}
// Brings no time value with it, unlike the two last-seen actions above, which carry a QorvTime.
QORV_DESCRIBE(UpdateLastAccessTime) {
  type.Namespace(c_actionsNamespace);
}
// Nothing in this file sets the flag; its value comes from the initializer in the header unless
// the sender changes it. The same goes for the blocks below.
QORV_DESCRIBE(TestDefensesAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_testedDefenses);
}
QORV_DESCRIBE(WatchReplayAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_watchedReplay);
}
QORV_DESCRIBE(CleanseUnitAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_cleansedUnit);
}
QORV_DESCRIBE(ConnectToFacebookAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_connectedToFacebook);
}
QORV_DESCRIBE(BuyTokenAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_boughtToken);
}
QORV_DESCRIBE(CardRequestAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_cardRequested);
}
QORV_DESCRIBE(CardDonateAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_cardDonated);
}
QORV_DESCRIBE(JoinedGuildAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_joinedGuild);
}
QORV_DESCRIBE(WonDefenseAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_wonDefense);
}

// Defaulted here and not in the class, so that the code which builds and destroys m_results is
// compiled with ResultList.h included; the header only declares that type.
SyncTutorialResults::SyncTutorialResults() = default;
SyncTutorialResults::~SyncTutorialResults() = default;

}  // namespace qorv
