#include "simulation/world/MapPOIData.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/MapActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

// No code logs to this channel, but logging settings can refer to it by name.
[[maybe_unused]] static LogSubSystem& s_mapPOIDataLog = LogSubSystem::Create("MapPOIData", LogLevel::All);

QORV_DESCRIBE_ENUM(MapPOIData::POIFlags) {
  using enum MapPOIData::POIFlags;
  type.In<MapPOIData>();
  type.Members(
      "None, Unlocked, WorldPeriodicPOIViewed, RegionPeriodicPOIViewed, StartCinematicViewed, EndCinematicViewed",
      {None, Unlocked, WorldPeriodicPOIViewed, RegionPeriodicPOIViewed, StartCinematicViewed, EndCinematicViewed});
}
QORV_DESCRIBE(MapPOIData) {
  type.Namespace("QorvSim.Common");
  type.Add("TID", &Self::m_templateID);
  type.Add("FLG", &Self::m_flags);
  type.Add("RWD", &Self::m_highestRewardCollected);
  type.Add("TIM", &Self::m_bestTimeRemaining);
  type.Add("UT", &Self::m_unlockTime);
}

MapPOIData::MapPOIData() = default;
MapPOIData::~MapPOIData() = default;

MapPOIData::MapPOIData(MapPOITemplate& a_template, std::optional<DateTime> a_createTime)
    : m_templateID(a_template.m_templateID), m_template(&a_template) {
  CSRSetNewCreateTime(a_createTime);
}

MapPOIData::MapPOIData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

MapPOITemplate* MapPOIData::Template() const {
  if (!m_template) m_template = WorldMapManager::Get().GetPOITemplate(m_templateID);
  return m_template.Get();
}

// --- Flags ---

void MapPOIData::SetFlag(POIFlags a_flag, bool a_value) {
  m_flags = POIFlags(a_value ? int32_t(m_flags) | int32_t(a_flag) : int32_t(m_flags) & ~int32_t(a_flag));
}

void MapPOIData::SetWorldPeriodicPOIViewed(bool a_value) {
  if (a_value == WorldPeriodicPOIViewed()) return;
  SetFlag(POIFlags::WorldPeriodicPOIViewed, a_value);
  if (!a_value) return;
  const auto action = New<MarkPeriodicPOIViewedWorldAction>();
  action->m_POIID = m_templateID;
  ServerActionManager::SendAction(action);
}

void MapPOIData::SetRegionPeriodicPOIViewed(bool a_value) {
  if (a_value == RegionPeriodicPOIViewed()) return;
  SetFlag(POIFlags::RegionPeriodicPOIViewed, a_value);
  if (!a_value) return;
  const auto action = New<MarkPeriodicPOIViewedRegionAction>();
  action->m_POIID = m_templateID;
  ServerActionManager::SendAction(action);
}

static void SendCinematicViewed(int32_t a_poiID, bool a_isOutro) {
  const auto action = New<POICinematicViewedAction>();
  action->m_POIID = a_poiID;
  action->m_isOutro = a_isOutro;
  ServerActionManager::SendAction(action);
}

void MapPOIData::SetStartCinematicViewed(bool a_value) {
  if (a_value == StartCinematicViewed()) return;
  SetFlag(POIFlags::StartCinematicViewed, a_value);
  if (a_value) SendCinematicViewed(m_templateID, false);
}

void MapPOIData::SetEndCinematicViewed(bool a_value) {
  if (a_value == EndCinematicViewed()) return;
  SetFlag(POIFlags::EndCinematicViewed, a_value);
  if (a_value) SendCinematicViewed(m_templateID, true);
}

// --- Changes ---

void MapPOIData::UpdateBestTimeRemaining(int32_t a_newTime) {
  m_bestTimeRemaining = std::max(m_bestTimeRemaining, a_newTime);
}

void MapPOIData::CSRSetNewCreateTime(std::optional<DateTime> a_createTime) {
  const int32_t delay = Template() ? Template()->m_unlockDelayAfterRegionInHours : 0;
  if (a_createTime && delay > 0) m_unlockTime = QorvTime(*a_createTime + TimeSpan::FromHours(delay));
}

void MapPOIData::UnlockMapPOI() {
  SetIsUnlocked(true);
  IsAvailable = true;
  OnStateChanged.Raise();
}

void MapPOIData::MakeNotAvailable() {
  IsAvailable = false;
  OnStateChanged.Raise();
}

void MapPOIData::ResetPeriodicPOIState() {
  SetWorldPeriodicPOIViewed(false);
  SetRegionPeriodicPOIViewed(false);
  m_highestRewardCollected = 0;
}

// --- Queries ---

POITemplate* MapPOIData::Info() const {
  const GameDataContainer* data = GameDataContainer::Instance();
  const Ref<TemplateObject> asset = data ? data->POIInfoListTemplate() : nullptr;
  const auto* list = As<POIInfoListTemplate>(asset.Get());
  return list && Template() ? list->GetPOIInfo(Template()->m_poiLocation) : nullptr;
}

bool MapPOIData::IsCompleted() const {
  POITemplate* info = Info();
  return info && m_highestRewardCollected >= info->POIInfo()->m_minStars;
}

bool MapPOIData::RewardsExhausted() const {
  POITemplate* info = Info();
  return info && m_highestRewardCollected >= info->POIInfo()->m_maxStars;
}

int32_t MapPOIData::POIUnitLevel() const {
  return Ref<POITemplate>(Info())->POIInfo()->m_level;
}

int32_t MapPOIData::RequiredTownLevelForUnlock() const {
  return Template() ? Template()->m_unlockPlayerLevel : -1;
}

const std::vector<int32_t>* MapPOIData::RequiredPOIsForUnlock() const {
  return Template() ? &Template()->m_unlockPOIComplete : nullptr;
}

bool MapPOIData::IsOpen() const {
  return MeetsUnlockRequirements() || (Template() && Template()->m_isMainline);
}

bool MapPOIData::MeetsUnlockRequirements() const {
  const MapPOITemplate* description = Template();
  if (IsUnlocked() || WorldMapPort::Get().ShouldIgnoreUnlockRequirements() || !description) return true;
  const PlayerInstance& player = *Current::Player();
  if (description->m_unlockPlayerLevel >= 1 && player.TownLevel() < description->m_unlockPlayerLevel) return false;
  if (m_unlockTime && TimeUtility::Server() < m_unlockTime->AsDateTime()) return false;
  if (description->m_unlockPOIComplete.empty()) return true;
  if (!WorldMapManager::Get().POIIsNotTutorialOrTutorialNotCompleted(player, *description)) return false;
  return std::ranges::any_of(description->m_unlockPOIComplete, [&](int32_t a_id) {
    const MapPOIData* poi = player.Map->GetPOI(a_id);
    return poi && poi->IsCompleted();
  });
}

bool MapPOIData::MeetsPOINodeSelectRequirements() const {
  const MapPOITemplate* description = Template();
  if (WorldMapPort::Get().ShouldIgnoreUnlockRequirements() || !description) return true;
  const PlayerInstance& player = *Current::Player();
  return WorldMapManager::Get().POITriggersPeriodicPOITutorial(player, *description) ||
         description->CheckPeriodicPOIState(player);
}

bool MapPOIData::ShouldShowCinematic(bool a_isOutro) const {
  if (!(a_isOutro ? EndCinematicViewed() : StartCinematicViewed())) return true;
  return Template() && !Template()->m_isFarmable && !Template()->IsPeriodicPOI();
}

// --- Rewards ---

static SafeTemplate* FindSafe(int32_t a_safeID) {
  return a_safeID < 1 ? nullptr : SafeManager::Get().GetSafeTemplate(a_safeID);
}

std::vector<Ref<CrateReward>> MapPOIData::GetRewardList() const {
  std::vector<Ref<CrateReward>> result;
  if (!Template()) return result;
  Template()->ForEachReward(
      [&](int32_t a_safeID) { result.push_back(FindSafe(a_safeID) ? New<CrateReward>(a_safeID) : nullptr); });
  return result;
}

Enums::RARITY MapPOIData::GetHighestRewardRarity() const {
  auto highest = Enums::RARITY::STARTER;
  if (!Template()) return highest;
  Template()->ForEachReward([&](int32_t a_safeID) {
    if (const SafeTemplate* safe = FindSafe(a_safeID)) highest = std::max(highest, safe->Rarity);
  });
  return highest;
}

bool MapPOIData::CanGiveCrystal() const {
  return std::ranges::any_of(GetRewardList(),
                             [](const auto& a_reward) { return a_reward && a_reward->CanGiveCrystal(); });
}

}  // namespace qorv
