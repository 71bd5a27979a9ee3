#include "server/ServerActions.h"

#include <set>

#include "server/GameServer.h"
#include "server/PlayerGame.h"

namespace qorv {
namespace {

// Copies a field of the action to a member of the record.
struct Copy {
  const char* field;
  const char* group;
  const char* member;
};

const std::map<std::string_view, Copy> c_copies = {
    {"CSRSyncResourcesAction", {"m_quantities", "Info", "ResourceAmount"}},
    {"ConvertedPNFilters", {"ConvertedData", "Info", "m_convertPNData"}},
    {"GuildSafeAlertSeenAction", {"m_lastSeenTime", "Info", "m_guildSafeAlertLastSeenTime"}},
    {"MarkMoveModeLevelSeenAction", {"m_level", "Info", "m_lastMoveModeLevelSeen"}},
    {"MarkPNEnabledAction", {"Enabled", "Info", "m_PNEnabled"}},
    {"MarkRequestedPNAction", {"Requested", "Info", "m_requestedPN"}},
    {"SetActiveChatChannelAction", {"m_channelName", "Info", "ActiveChatChannel"}},
    {"SetShowUnitRecommendations", {"ShowUnitRecommendations", "Info", "m_showUnitRecommendations"}},
    {"SetUseSmartFilter", {"UseSmartFilter", "Info", "m_useSmartFilter"}},
    {"UpdateLastAccessTime", {"m_actionTime", "Info", "m_lastAccessTime"}},
    {"UpdatePNFilters", {"PNFilters", "Info", "m_pnFilters"}},
    {"UpdatePurchasedDMOffers", {"OfferPurchaseData", "Info", "m_offerPurchaseData"}},
    {"UpdateViewedAchievements", {"ViewedAchievements", "Info", "m_viewedAchievements"}},
    {"UpdateViewedDMOffers", {"ViewedDMOffers", "Info", "m_viewedDMOffers"}},
};

// Actions that need no change of the record: they only count for missions, or another call makes the change.
const std::set<std::string_view> c_noted = {"BuyTokenAction",
                                            "CSRClearExternalMessageData",
                                            "CardRequestAction",
                                            "CleanseUnitAction",
                                            "CompleteTokenDonationAction",
                                            "EnablePvPAction",
                                            "EquipRarityAction",
                                            "ConnectToFacebookAction",
                                            "GuildSafeOpenedAction",
                                            "JoinedGuildAction",
                                            "OpenedSafeAction",
                                            "PurchasedBundleAction",
                                            "SendTutorialUnitAcquiredAction",
                                            "TestAction",
                                            "TestDefensesAction",
                                            "WatchReplayAction",
                                            "WonDefenseAction"};

const ServerActions::Changes& AllChanges() {
  static const ServerActions::Changes changes = [] {
    ServerActions::Changes all;
    AddPlayerChanges(all);
    AddTownChanges(all);
    AddSafeChanges(all);
    AddMissionChanges(all);
    AddMapChanges(all);
    AddCrystalChanges(all);
    AddFightChanges(all);
    AddEventChanges(all);
    AddCustomerServiceChanges(all);
    AddGuildSafeChanges(all);
    return all;
  }();
  return changes;
}

// Returns the class of the action: "UpdateTownAction" for "Name.Space.UpdateTownAction, Module".
std::string ClassOf(const Json& a_action) {
  const std::string type = a_action["$type"].AsText().value_or("");
  const std::string name = type.substr(0, type.find(','));
  return name.substr(name.find_last_of(".+") + 1);
}

}  // namespace

DateTime ActionCall::Time() const {
  return server.LimitTime(player, action["m_actionTime"].AsNumber());
}

void ActionCall::Check(bool a_holds, const std::string& a_reason) {
  if (!a_holds) throw Refusal("ActionBatchFail", a_reason);
}

Json ServerActions::Apply(const ActionCall& a_call) {
  const std::string name = ClassOf(a_call.action);
  const auto change = AllChanges().find(name);
  if (change != AllChanges().end()) return change->second(a_call);
  const auto copy = c_copies.find(name);
  if (copy != c_copies.end()) {
    const Json& value = a_call.action[copy->second.field];
    Json& known = a_call.player.At(copy->second.group, copy->second.member);
    ActionCall::Check(value.IsObject() || !known.IsObject(), name + ": " + copy->second.field + " must be an object.");
    known = value;
  } else if (!c_noted.contains(name)) {
    a_call.server.Log("unchecked action " + name);
  }
  return {};
}

Json ServerActions::RunInGame(const ActionCall& a_call, void (*a_make)(const ActionCall&, PlayerGame&)) {
  PlayerGame game(a_call.server, a_call.player, a_call.Time());
  a_make(a_call, game);
  game.Store();
  return {};
}

}  // namespace qorv
