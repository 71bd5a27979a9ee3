// Actions that record what the player has seen, done or configured. See ServerAction.h for their use.
#pragma once

#include "net/server_actions/ServerAction.h"

namespace qorv {

namespace ServerShared {
// Declared only, which keeps the economy headers out of each file that includes this one. Code
// that looks inside m_results has to include ResultList.h itself.
class ResultList;
}

class MarkTutorialCompleteAction : public ServerAction {
  QORV_TYPE(MarkTutorialCompleteAction, ServerAction)
 public:
  MarkTutorialCompleteAction() = default;

  int32_t m_id = 0;
};
// Pairs the results with the ID of the tutorial they belong to, so both should be set before the
// action is used.
class SyncTutorialResults : public ServerAction {
  QORV_TYPE(SyncTutorialResults, ServerAction)
 public:
  // Left without a body on purpose of completeness: a default written here would be compiled by
  // including files that may know ResultList only by name.
  SyncTutorialResults();
  // The override compiles only because the base destructor is virtual, so deleting through a
  // ServerAction pointer destroys m_results as well.
  ~SyncTutorialResults() override;

  int32_t m_tutorialID = 0;
  Ref<ServerShared::ResultList> m_results;
};
class MoveModeTutorialCompleteAction : public ServerAction {
  QORV_TYPE(MoveModeTutorialCompleteAction, ServerAction)
 public:
  MoveModeTutorialCompleteAction() = default;
};
class MarkMoveModeLevelSeenAction : public ServerAction {
  QORV_TYPE(MarkMoveModeLevelSeenAction, ServerAction)
 public:
  MarkMoveModeLevelSeenAction() = default;

  int32_t m_level = 0;
};
class MarkStoreAsViewedAction : public ServerAction {
  QORV_TYPE(MarkStoreAsViewedAction, ServerAction)
 public:
  MarkStoreAsViewedAction() = default;
};
// Has no value to send and so can report one state only; the next two actions carry a bool and can
// report either.
class MarkCanRequestPNAction : public ServerAction {
  QORV_TYPE(MarkCanRequestPNAction, ServerAction)
 public:
  MarkCanRequestPNAction() = default;
};
class MarkRequestedPNAction : public ServerAction {
  QORV_TYPE(MarkRequestedPNAction, ServerAction)
 public:
  MarkRequestedPNAction() = default;

  // Starts as false, so unlike the flags at the end of this header it must be set to report that
  // something happened.
  bool Requested = false;
};
class MarkPNEnabledAction : public ServerAction {
  QORV_TYPE(MarkPNEnabledAction, ServerAction)
 public:
  MarkPNEnabledAction() = default;

  bool Enabled = false;
};
// Carries a list of strings, not a single change. A new action holds an empty list, which looks
// the same as a list emptied on purpose.
class UpdatePNFilters : public ServerAction {
  QORV_TYPE(UpdatePNFilters, ServerAction)
 public:
  UpdatePNFilters() = default;

  std::vector<std::string> PNFilters;
};
class ConvertedPNFilters : public ServerAction {
  QORV_TYPE(ConvertedPNFilters, ServerAction)
 public:
  ConvertedPNFilters() = default;

  bool ConvertedData = false;
};
class UpdateViewedDMOffers : public ServerAction {
  QORV_TYPE(UpdateViewedDMOffers, ServerAction)
 public:
  UpdateViewedDMOffers() = default;

  // Offers are identified by strings, while the achievements in the next action use int32_t.
  std::vector<std::string> ViewedDMOffers;
};
class UpdateViewedAchievements : public ServerAction {
  QORV_TYPE(UpdateViewedAchievements, ServerAction)
 public:
  UpdateViewedAchievements() = default;

  std::vector<int32_t> ViewedAchievements;
};
class UpdatePurchasedDMOffers : public ServerAction {
  QORV_TYPE(UpdatePurchasedDMOffers, ServerAction)
 public:
  UpdatePurchasedDMOffers() = default;

  // Typed as a bare Object, so this header fixes no layout for it; code that reads it must know
  // what was put in.
  Ref<Object> OfferPurchaseData;
};
class SetActiveChatChannelAction : public ServerAction {
  QORV_TYPE(SetActiveChatChannelAction, ServerAction)
 public:
  SetActiveChatChannelAction() = default;

  std::string m_channelName;
};
class GuildSafeAlertSeenAction : public ServerAction {
  QORV_TYPE(GuildSafeAlertSeenAction, ServerAction)
 public:
  GuildSafeAlertSeenAction() = default;

  QorvTime m_lastSeenTime;
};
class NewspaperLastSeenAction : public ServerAction {
  QORV_TYPE(NewspaperLastSeenAction, ServerAction)
 public:
  NewspaperLastSeenAction() = default;

  QorvTime m_lastSeenTime;
};
// Like OfferPurchaseData above, m_data can refer to different kinds of Object, and the action says
// nothing about which.
class StoreAnalyticsAction : public ServerAction {
  QORV_TYPE(StoreAnalyticsAction, ServerAction)
 public:
  StoreAnalyticsAction() = default;

  Ref<Object> m_data;
};
class UpdateLastAccessTime : public ServerAction {
  QORV_TYPE(UpdateLastAccessTime, ServerAction)
 public:
  UpdateLastAccessTime() = default;
};
// The first of nine actions with one shape: a single bool that starts as true, so a default-built
// action already reports its event.
class TestDefensesAction : public ServerAction {
  QORV_TYPE(TestDefensesAction, ServerAction)
 public:
  TestDefensesAction() = default;

  // Can still be set to false, so a reader should look at the value and not just at the type.
  bool m_testedDefenses = true;
};
class WatchReplayAction : public ServerAction {
  QORV_TYPE(WatchReplayAction, ServerAction)
 public:
  WatchReplayAction() = default;

  bool m_watchedReplay = true;
};
class CleanseUnitAction : public ServerAction {
  QORV_TYPE(CleanseUnitAction, ServerAction)
 public:
  CleanseUnitAction() = default;

  bool m_cleansedUnit = true;
};
class ConnectToFacebookAction : public ServerAction {
  QORV_TYPE(ConnectToFacebookAction, ServerAction)
 public:
  ConnectToFacebookAction() = default;

  bool m_connectedToFacebook = true;
};
// Holds no token, amount or price; one action says no more than that a purchase took place.
class BuyTokenAction : public ServerAction {
  QORV_TYPE(BuyTokenAction, ServerAction)
 public:
  BuyTokenAction() = default;

  bool m_boughtToken = true;
};
// Names neither a card nor a quantity, and the donate action below is just as bare.
class CardRequestAction : public ServerAction {
  QORV_TYPE(CardRequestAction, ServerAction)
 public:
  CardRequestAction() = default;

  bool m_cardRequested = true;
};
class CardDonateAction : public ServerAction {
  QORV_TYPE(CardDonateAction, ServerAction)
 public:
  CardDonateAction() = default;

  bool m_cardDonated = true;
};
// Does not say which guild was joined.
class JoinedGuildAction : public ServerAction {
  QORV_TYPE(JoinedGuildAction, ServerAction)
 public:
  JoinedGuildAction() = default;

  bool m_joinedGuild = true;
};
class WonDefenseAction : public ServerAction {
  QORV_TYPE(WonDefenseAction, ServerAction)
 public:
  WonDefenseAction() = default;

  bool m_wonDefense = true;
};

}  // namespace qorv
