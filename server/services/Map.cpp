// The points of the world map: what the player has seen of them, and which temporary points are available.
#include <algorithm>
#include <optional>

#include "foundation/types/Describe.h"
#include "net/server_actions/MapActions.h"
#include "server/GameServer.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {
namespace {

// Also marks the point on the maps of live events, which have their own copies.
template <void (MapPOIData::*Set)(bool)>
void MarkPoint(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t id = a_call.Int("m_POIID");
  if (MapPOIData* point = a_game.Point(id)) (point->*Set)(true);
  for (const auto& map : a_game.Data().QorvEventData->m_activeMapContainer.m_componentInstances) {
    if (MapPOIData* point = map->LookupPOIByID(id)) (point->*Set)(true);
  }
}
Json MarkRegion(const ActionCall& a_call) {
  Json* region = Player::Find(a_call.player.At("MapData", "RegionsData"), a_call.Int("m_regionID"));
  if (region) region->Set("FLG", (*region)["FLG"].AsInt().value_or(0) | 2);
  return {};
}

void MarkCinematic(const ActionCall& a_call, PlayerGame& a_game) {
  a_game.Point(a_call.Int("m_POIID"));
  POICinematicViewedAction::UpdateCinematicViewedState(a_game.Data(), a_call.Int("m_POIID"), a_call.Bool("m_isOutro"));
}

// --- Temporary points ---

using Controller = PeriodicPOIControllerTemplate;

bool IsInOpenRegion(PlayerGame& a_game, int32_t a_point) {
  const MapPOITemplate* kind = WorldMapManager::Get().GetPOITemplate(a_point);
  const RegionData* region = a_game.Data().MapData->LookupRegionByID(kind->m_regionID);
  return region && region->IsUnlocked();
}

// Returns a random point of the group in an unlocked region, preferably one that was not used recently.
std::optional<int32_t> ChoosePoint(PlayerGame& a_game, const PeriodicPOIControllerData& a_state, int32_t a_group) {
  const auto group = std::ranges::find(a_state.m_groupData, a_group, [](const auto& a_entry) { return a_entry.first; });
  std::vector<int32_t> known, unknown;
  for (const int32_t id : *WorldMapManager::Get().GetPOIsForPeriodicPOIControllerGroup(a_group)) {
    if (!IsInOpenRegion(a_game, id)) continue;
    const bool isKnown = group != a_state.m_groupData.end() && group->second->InHistory(id);
    (isKnown ? known : unknown).push_back(id);
  }
  const std::vector<int32_t>& choice = unknown.empty() ? known : unknown;
  if (choice.empty()) return {};
  const int32_t index = a_game.Game()->Random->NextInt(0, static_cast<int32_t>(choice.size()));
  return choice[static_cast<size_t>(index)];
}

// A group becomes active when the first region with one of its points is unlocked. Its timers start then. The town's
// level limits the number of active groups, because each has one active point.
void OpenGroups(PlayerGame& a_game, PeriodicPOIControllerData& a_state, const Controller& a_kind) {
  for (const int32_t id : a_kind.m_poiGroups) {
    if (std::ssize(a_state.m_activeGroups) >= a_kind.GetMaxActivePOIs(a_game.Town().TownLevel())) return;
    const std::vector<int32_t>& points = *WorldMapManager::Get().GetPOIsForPeriodicPOIControllerGroup(id);
    const bool isOpen = std::ranges::any_of(points, [&](int32_t a_point) { return IsInOpenRegion(a_game, a_point); });
    if (!isOpen || std::ranges::count(a_state.m_activeGroups, id) > 0) continue;
    a_state.m_activeGroups.push_back(id);
    const auto group = New<PeriodicPOIGroupData>();
    group->OnGroupUnlocked();
    a_state.m_groupData.emplace_back(id, group);
  }
}

bool HasPoint(const PeriodicPOIControllerData& a_state, const Controller& a_kind, int32_t a_group) {
  const std::vector<int32_t>& points = *WorldMapManager::Get().GetPOIsForPeriodicPOIControllerGroup(a_group);
  return std::ranges::any_of(points, [&](int32_t a_point) { return a_state.IsPOIActive(a_point, a_kind); });
}

// Adds points to active groups that are not waiting. Returns the new points.
std::vector<int32_t> Replenish(PlayerGame& a_game, PeriodicPOIControllerData& a_state, const Controller& a_kind) {
  std::vector<int32_t> added;
  for (const int32_t group : a_kind.m_poiGroups) {
    const bool isActive = std::ranges::count(a_state.m_activeGroups, group) > 0;
    const bool isWaiting = std::ranges::count(a_state.m_groupsToReplenish, group) > 0;
    if (!isActive || isWaiting || HasPoint(a_state, a_kind, group)) continue;
    const std::optional<int32_t> point = ChoosePoint(a_game, a_state, group);
    if (!point) continue;
    a_state.SetPOIActive(*point, a_kind, a_game.Data().MapData.Get());
    added.push_back(*point);
  }
  return added;
}

PeriodicPOIControllerData& StateOf(PlayerGame& a_game, const Controller& a_kind) {
  LimitedTimePOIData& points = *a_game.Data().Challenges->m_limitedTimePOIData;
  LimitedTimePOIData::ControllerStates states = points.PeriodicControllerState();
  Ref<PeriodicPOIControllerData>& state = states[a_kind.m_templateID];
  if (!state) state = New<PeriodicPOIControllerData>();
  PeriodicPOIControllerData& result = *state;
  points.SetPeriodicPOIControllerState(std::move(states));
  return result;
}

Json UpdatePeriodicPoints(const ActionCall& a_call) {
  PlayerGame game(a_call.server, a_call.player);
  const DateTime now = a_call.server.Now();
  for (const Ref<Controller>& kind : WorldMapManager::Get().GetAllPeriodicPOIControllerTemplates()) {
    PeriodicPOIControllerData& state = StateOf(game, *kind);
    OpenGroups(game, state, *kind);
    for (const auto& [id, group] : state.m_groupData) {
      if (group->RefreshTime() <= now) state.SetPOIsInactiveByGroupID(id, *kind);
    }
    if (state.m_replenishTime && state.m_replenishTime->AsDateTime() <= now) state.ResetReplenishTimer();
    Replenish(game, state, *kind);
  }
  game.Store();
  const auto& states = game.Data().Challenges->m_limitedTimePOIData->PeriodicControllerState();
  return PlayerGame::ToRecord(Value(TypeOf<LimitedTimePOIData::ControllerStates>(), &states));
}

void CountPeriodicFight(const ActionCall& a_call, PlayerGame& a_game) {
  const int32_t point = a_call.Int("m_poiID");
  const Controller* kind = WorldMapManager::Get().GetPeriodicControllerForPOI(point);
  ActionCall::Check(kind != nullptr, "Point of interest " + std::to_string(point) + " is not periodic.");
  StateOf(a_game, *kind).UpdatePOICompletionState(*kind, point, a_call.Bool("m_victory"));
}

Json ForceReset(ServerCall& a_call) {
  const Controller* kind = WorldMapManager::Get().GetPeriodicPOIController(a_call.Int("ControllerID"));
  if (!kind) throw Refusal("BadParameters", "Unknown controller of periodic points.");
  PlayerGame game(a_call.server, a_call.Caller());
  PeriodicPOIControllerData& state = StateOf(game, *kind);
  if (!state.CanActivateNewPOI(*kind, *game.Data().MapData)) return Json::Array();  // without charging the player
  const auto shown = a_call.Has("Price") ? std::optional(a_call.Int("Price")) : std::nullopt;
  game.Pay(kind->m_forcedResetResourceType, kind->GetResetCostAmount(game.Game()->Player.Get()), shown);
  for (const int32_t group : kind->m_poiGroups) state.SetPOIsInactiveByGroupID(group, *kind);
  state.ResetReplenishTimer();
  Json points = Json::Array();
  for (const int32_t point : Replenish(game, state, *kind)) points.Add(point);
  if (!points.Items().empty()) game.Store();  // otherwise nothing is charged
  return points;
}

// Used by the developer console.
Json ForcePoint(ServerCall& a_call) {
  const int32_t point = a_call.Int("a_poiID");
  const Controller* kind = WorldMapManager::Get().GetPeriodicControllerForPOI(point);
  if (!kind) throw Refusal("BadParameters", "Point of interest " + std::to_string(point) + " is not periodic.");
  PlayerGame game(a_call.server, a_call.Caller());
  StateOf(game, *kind).ForcePOIActive(point, *kind, game.Data().MapData.Get());
  game.Store();
  return "";
}

}  // namespace

void AddMapCalls(GameServer::Calls& a_game) {
  a_game["PlayerDataStore/ForcePeriodicPOIActive"] = &ForcePoint;
  a_game["PlayerDataStore/ForceResetPeriodicPOIController"] = &ForceReset;
}

void AddMapChanges(ServerActions::Changes& a_changes) {
  a_changes["MarkPeriodicPOIViewedRegionAction"] =
      &ServerActions::InGame<&MarkPoint<&MapPOIData::SetRegionPeriodicPOIViewed>>;
  a_changes["MarkPeriodicPOIViewedWorldAction"] =
      &ServerActions::InGame<&MarkPoint<&MapPOIData::SetWorldPeriodicPOIViewed>>;
  a_changes["MarkRegionUnlockViewedAction"] = &MarkRegion;
  a_changes["POICinematicViewedAction"] = &ServerActions::InGame<&MarkCinematic>;
  a_changes["UpdatePeriodicPOICompletionStateAction"] = &ServerActions::InGame<&CountPeriodicFight>;
  a_changes["UpdatePeriodicPOIStateAction"] = &UpdatePeriodicPoints;
}

}  // namespace qorv
