#include "net/server_actions/PlayerActions.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv {

static constexpr const char* c_namespace = "Assets.Scripts.QorvSim.Shared.ServerActions";

QORV_DESCRIBE(MarkTutorialCompleteAction) {
  type.Namespace(c_namespace);
  type.Add("m_id", &Self::m_id);
}
QORV_DESCRIBE(SyncTutorialResults) {
  type.Namespace(c_namespace);
  type.Add("m_tutorialID", &Self::m_tutorialID);
  type.Add("m_results", &Self::m_results);
}
QORV_DESCRIBE(MoveModeTutorialCompleteAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(MarkMoveModeLevelSeenAction) {
  type.Namespace(c_namespace);
  type.Add("m_level", &Self::m_level);
}
QORV_DESCRIBE(MarkStoreAsViewedAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(MarkCanRequestPNAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(MarkRequestedPNAction) {
  type.Namespace(c_namespace);
  type.Add("Requested", &Self::Requested);
}
QORV_DESCRIBE(MarkPNEnabledAction) {
  type.Namespace(c_namespace);
  type.Add("Enabled", &Self::Enabled);
}
QORV_DESCRIBE(UpdatePNFilters) {
  type.Namespace(c_namespace);
  type.Add("PNFilters", &Self::PNFilters);
}
QORV_DESCRIBE(ConvertedPNFilters) {
  type.Namespace(c_namespace);
  type.Add("ConvertedData", &Self::ConvertedData);
}
QORV_DESCRIBE(UpdateViewedDMOffers) {
  type.Namespace(c_namespace);
  type.Add("ViewedDMOffers", &Self::ViewedDMOffers);
}
QORV_DESCRIBE(UpdateViewedAchievements) {
  type.Namespace(c_namespace);
  type.Add("ViewedAchievements", &Self::ViewedAchievements);
}
QORV_DESCRIBE(UpdatePurchasedDMOffers) {
  type.Namespace(c_namespace);
  type.Add("OfferPurchaseData", &Self::OfferPurchaseData);
}
QORV_DESCRIBE(SetActiveChatChannelAction) {
  type.Namespace(c_namespace);
  type.Add("m_channelName", &Self::m_channelName);
}
QORV_DESCRIBE(GuildSafeAlertSeenAction) {
  type.Namespace(c_namespace);
  type.Add("m_lastSeenTime", &Self::m_lastSeenTime);
}
QORV_DESCRIBE(NewspaperLastSeenAction) {
  type.Namespace(c_namespace);
  type.Add("m_lastSeenTime", &Self::m_lastSeenTime);
}
QORV_DESCRIBE(StoreAnalyticsAction) {
  type.Namespace(c_namespace);
  type.Add("m_data", &Self::m_data);
}
QORV_DESCRIBE(UpdateLastAccessTime) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(TestDefensesAction) {
  type.Namespace(c_namespace);
  type.Add("m_testedDefenses", &Self::m_testedDefenses);
}
QORV_DESCRIBE(WatchReplayAction) {
  type.Namespace(c_namespace);
  type.Add("m_watchedReplay", &Self::m_watchedReplay);
}
QORV_DESCRIBE(CleanseUnitAction) {
  type.Namespace(c_namespace);
  type.Add("m_cleansedUnit", &Self::m_cleansedUnit);
}
QORV_DESCRIBE(ConnectToFacebookAction) {
  type.Namespace(c_namespace);
  type.Add("m_connectedToFacebook", &Self::m_connectedToFacebook);
}
QORV_DESCRIBE(BuyTokenAction) {
  type.Namespace(c_namespace);
  type.Add("m_boughtToken", &Self::m_boughtToken);
}
QORV_DESCRIBE(CardRequestAction) {
  type.Namespace(c_namespace);
  type.Add("m_cardRequested", &Self::m_cardRequested);
}
QORV_DESCRIBE(CardDonateAction) {
  type.Namespace(c_namespace);
  type.Add("m_cardDonated", &Self::m_cardDonated);
}
QORV_DESCRIBE(JoinedGuildAction) {
  type.Namespace(c_namespace);
  type.Add("m_joinedGuild", &Self::m_joinedGuild);
}
QORV_DESCRIBE(WonDefenseAction) {
  type.Namespace(c_namespace);
  type.Add("m_wonDefense", &Self::m_wonDefense);
}

SyncTutorialResults::SyncTutorialResults() = default;
SyncTutorialResults::~SyncTutorialResults() = default;

}  // namespace qorv
