#include "server/PlayerGame.h"

#include "engine/content/Content.h"
#include "net/ServerActionManager.h"
#include "net/VTSServerTime.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "server/GameServer.h"
#include "server/battle/BattleHud.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

void PlayerGame::SetClock(const DateTime& a_time) {
  VTSServerTimeResponse now;
  now.UTCNow = a_time;
  VTSServerTime::Get().HandleResponse(&now);
}

static void SendExperienceEvent(Experience&, const Experience::ChangedEventArgs& a_args) {
  TellMissions({New<MissionPlayerExperienceChangedData>(New<Experience>(a_args.OldXP), New<Experience>(a_args.XP))},
               ToldTo::Both);
}

PlayerGame::PlayerGame(GameServer& a_server, Player& a_player, std::optional<DateTime> a_time)
    : m_player(a_player), m_game(BattleHud::NewGame()), m_ports(*this) {
  SetClock(a_time.value_or(a_server.Now()));
  m_game->Random->ResetSequence(static_cast<int32_t>(a_server.Random()));
  QSJsonReader reader(a_player.record.ToText());
  const auto data = New<PlayerData>(reader);
  m_stored = ToRecord(data);
  m_game->Player = New<PlayerInstance>(data, m_game.Get(), a_player.handle);
  m_game->PlayerTown = m_game->CurrentTown = m_game->Player->Town;
  Town().Data->XP->Changed.Add(&SendExperienceEvent);
}

PlayerGame::~PlayerGame() {
  m_game->Player = nullptr;
  m_game->PlayerTown = m_game->CurrentTown = nullptr;
}

GameInstance* PlayerGame::Game() const {
  return m_game.Get();
}
PlayerData& PlayerGame::Data() const {
  return *m_game->Player->Data;
}
TownInstance& PlayerGame::Town() const {
  return *m_game->PlayerTown;
}
MapPOIData* PlayerGame::Point(int32_t a_templateID) const {
  MapPOITemplate* kind = WorldMapManager::Get().GetPOITemplate(a_templateID);
  RegionData* region = kind ? Data().MapData->LookupRegionByID(kind->m_regionID) : nullptr;
  if (!region) return nullptr;
  if (MapPOIData* point = region->LookupPOIByID(a_templateID)) return point;
  return region->m_pois.emplace_back(New<MapPOIData>(*kind, std::nullopt)).Get();
}
QorvEventInstanceIdentifier PlayerGame::EventIn(const Json& a_message) const {
  const std::optional<double> end = a_message["GMTActiveEndTime"].AsNumber();
  const QorvEventInstanceIdentifier event{a_message["TemplateId"].AsInt().value_or(0),
                                          end ? std::optional(QorvTime(*end)) : std::nullopt};
  if (Data().QorvEventData->FindEventInstance(event)) return event;
  for (const Ref<QorvEventInstance>& other : Data().QorvEventData->m_events) {
    const bool isSame = other->m_templateId == event.TemplateId && other->GMTActiveStartTime < event.GMTActiveEndTime;
    if (isSame) return *other->Identifier();
  }
  return event;
}
std::string PlayerGame::HandleID() const {
  return m_player.handle;
}

GameDataContainer* PlayerGame::GameData() const {
  static const Ref<GameDataContainer> data = Content::Load<GameDataContainer>("Settings/GameData");
  return data.Get();
}

Json PlayerGame::ToRecord(const Value& a_object) {
  return Json::Parse(SerializerBridge::ToJson(a_object))["Obj"];
}

void PlayerGame::CheckBalance(Enums::RTYPE a_type, int32_t a_amount) const {
  if (a_amount < 0 || Data().Info->GetResourceBalance(a_type) < a_amount) {
    throw Refusal("InsufficientFunds", "The player cannot pay " + std::to_string(a_amount) + ".");
  }
}

void PlayerGame::Pay(Enums::RTYPE a_type, int32_t a_amount, std::optional<int32_t> a_shownPrice) {
  if (a_shownPrice.value_or(a_amount) < a_amount) {
    throw Refusal("CostMessageError", "The price is " + std::to_string(a_amount) + ".");
  }
  CheckBalance(a_type, a_amount);
  if (a_amount > 0) Data().Info->DecrementResource(a_type, a_amount);
}

// Stores only changed members, up to `a_levels` levels deep, to keep values that services have written meanwhile.
static void StoreChanges(const Json& a_before, const Json& a_now, Json& a_record, int a_levels) {
  for (const auto& [name, value] : a_now.Members()) {
    const Json& before = a_before[name];
    if (value == before) continue;
    if (a_levels > 0 && value.IsObject() && before.IsObject()) {
      StoreChanges(before, value, Player::Member(a_record, name), a_levels - 1);
    } else {
      a_record.Set(name, value);
    }
  }
}

void PlayerGame::Store() {
  Json now = ToRecord(m_game->Player->Data);
  // The layout stays unchanged, as sent by the client.
  for (const char* name : {"Grid", "Rows", "Columns"}) now.Find("Town")->Remove(name);
  StoreChanges(m_stored, now, m_player.record, 1);
  m_stored = std::move(now);
  m_player.isChanged = true;
}

}  // namespace qorv
