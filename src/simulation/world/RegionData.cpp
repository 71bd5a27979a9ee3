/*
 * Holds the player's progress in one region and answers whether the region is open and what is new
 * in it. The JSON record carries the id, the flags and the points; the template is fetched from
 * WorldMapManager on first use. The active periodic points are not part of the record, so they
 * have to be added again after loading. Unlock checks combine the template's demands with the
 * player's map and town, while lookups and counts walk m_pois.
 */
#include "simulation/world/RegionData.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

// No code logs to this channel, but logging settings can refer to it by name.
[[maybe_unused]] static LogSubSystem& s_regionDataLog = LogSubSystem::Create("RegionData", LogLevel::All);

QORV_DESCRIBE_ENUM(RegionData::RegionFlags) {
  using enum RegionData::RegionFlags;
  type.In<RegionData>();
  type.Members("None, Unlocked, RegionUnlockViewed", {None, Unlocked, RegionUnlockViewed});
}
QORV_DESCRIBE(RegionData) {
  type.With(New<JsonOptIn>());
  type.Add("m_templateID", &Self::m_templateID).JsonName("TID");
  type.Add("m_flags", &Self::m_flags).JsonName("FLG");
  type.Add("m_pois", &Self::m_pois).JsonName("POI");
}

RegionData::RegionData() = default;
RegionData::~RegionData() = default;

RegionData::RegionData(RegionTemplate& a_template, std::optional<DateTime> a_createTime)
    : m_templateID(a_template.m_regionID), m_template(&a_template) {
  const WorldMapManager::POIs* pois = WorldMapManager::Get().GetPOIsForRegion(m_templateID);
  // Without a list for this region the data is still valid and just has no points.
  if (!pois) return;
  for (const auto& poi : *pois) m_pois.push_back(New<MapPOIData>(*poi, a_createTime));
}

RegionData::RegionData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void RegionData::SetFlag(RegionFlags a_flag, bool a_value) {
  // Clearing the bit first lets both values take one path. With m_flags 3 and a_flag 2, others is
  // 1; true then gives 3 and false gives 1.
  const int32_t others = int32_t(m_flags) & ~int32_t(a_flag);
  m_flags = RegionFlags(others | (a_value ? int32_t(a_flag) : 0));
}

void RegionData::SetRegionUnlockViewed(bool a_value) {
  SetFlag(RegionFlags::RegionUnlockViewed, a_value);
  // Clearing the flag stays local; only setting it is sent to the server.
  if (!a_value) return;
  const auto action = New<MarkRegionUnlockViewedAction>();
  action->m_regionID = m_templateID;
  ServerActionManager::SendAction(action);
}

void RegionData::SetLegacyPOIs(std::vector<Ref<MapPOIData>> a_value) {
  m_pois = std::move(a_value);
}

RegionTemplate* RegionData::Template() const {
  // A failed lookup is tried again on the next call. Once a template is cached, a changed
  // m_templateID has no effect here, so the id must be set before the first call.
  if (!m_template) {
    m_template = WorldMapManager::Get().GetRegionTemplate(m_templateID);
  }
  return m_template.Get();
}

// --- Unlocking ---

int32_t RegionData::UnlockLevel() const {
  return Template() ? Template()->m_unlockPlayerLevel : 0;
}

bool RegionData::POIReqComplete(const GameInstance& a_game) const {
  if (!Template()) return false;
  if (Template()->m_unlockPOICompleted == 0) return true;
  const MapPOIData* poi = a_game.Player->Map->GetPOI(Template()->m_unlockPOICompleted);
  // A required point that is absent from the player's map counts as not completed and keeps the
  // region closed.
  return poi && poi->IsCompleted();
}

bool RegionData::CheckWeeklyFactionReq(const GameInstance& a_game) const {
  if (!Template()) return false;
  return !Template()->m_mustMatchWeeklyFaction || Template()->m_faction == a_game.Player->Map->WeeklyFaction();
}

bool RegionData::CheckUnlocked(const GameInstance& a_game) const {
  // The flag outranks the requirements, so an unlocked region stays open in the weeks of another
  // faction. This check never sets the flag itself.
  if (IsUnlocked() || WorldMapPort::Get().ShouldIgnoreUnlockRequirements()) return true;
  // POIReqComplete fails without a template, so the level 0 that UnlockLevel then returns can't
  // open an unknown region. A town at exactly the unlock level passes.
  return POIReqComplete(a_game) && CheckWeeklyFactionReq(a_game) && a_game.PlayerTown->TownLevel() >= UnlockLevel();
}

bool RegionData::GetNewPOIsAvailable(int32_t a_poiID) const {
  const GameInstance* game = Current::Game();
  for (const Ref<MapPOIData>& poi : m_pois) {
    // With -1 each point is a candidate. A requested point that doesn't meet its requirements is
    // skipped like the others, and the loop ends in false.
    if ((a_poiID != -1 && a_poiID != poi->TemplateID()) || !poi->MeetsUnlockRequirements()) continue;
    const MapPOITemplate* kind = poi->Template();
    if (!kind) continue;
    // An ordinary point is new until it has been viewed in the region; the world map view plays no
    // part.
    if (!poi->RegionPeriodicPOIViewed() && !kind->IsPeriodicPOI()) return true;
    // A periodic point needs both views: seen in the region but not on the world map, it is still
    // new. It must also be uncompleted and active for the player, so without a current game it
    // isn't marked.
    const bool isViewed = poi->WorldPeriodicPOIViewed() && poi->RegionPeriodicPOIViewed();
    if (kind->IsPeriodicPOI() && !isViewed && !poi->IsCompleted() && game && game->Player &&
        game->Player->IsActivePeriodicPOI(*kind)) {
      return true;
    }
    // The requested point has been judged and isn't new, so the rest needn't be searched.
    if (a_poiID != -1) return false;
  }
  return false;
}

// --- Periodic points ---

const std::vector<int32_t>* RegionData::GetActivePeriodicPOIsForController(int32_t a_controllerID) const {
  // The result points into m_activePeriodicPOIs. Adding a controller or calling ClearPeriodicPOIs
  // can invalidate it, so it shouldn't be kept.
  const auto found = std::ranges::find(m_activePeriodicPOIs, a_controllerID, &ActivePOIs::controllerID);
  return found == m_activePeriodicPOIs.end() ? nullptr : &found->pois;
}

bool RegionData::HasAccessiblePeriodicPOI(int32_t a_controllerID, bool a_notComplete) const {
  const std::vector<int32_t>* active = GetActivePeriodicPOIsForController(a_controllerID);
  return active && std::ranges::any_of(m_pois, [&](const Ref<MapPOIData>& a_poi) {
           // An active id counts only if this region holds the point and the point is open.
           return std::ranges::count(*active, a_poi->TemplateID()) > 0 && a_poi->IsOpen() &&
                  !(a_notComplete && a_poi->IsCompleted());
         });
}

void RegionData::AddToRegionActivePeriodicPOIs(int32_t a_poiID, int32_t a_controllerID) {
  auto found = std::ranges::find(m_activePeriodicPOIs, a_controllerID, &ActivePOIs::controllerID);
  if (found == m_activePeriodicPOIs.end()) {
    // Inserting can move the vector's storage, so found takes the returned iterator before it is
    // used below.
    found = m_activePeriodicPOIs.insert(found, ActivePOIs{a_controllerID, {}});
  }
  // Each id is stored once per controller, so adding it again changes nothing.
  if (std::ranges::count(found->pois, a_poiID) == 0) found->pois.push_back(a_poiID);
}

void RegionData::RemoveFromRegionActivePeriodicPOIs(int32_t a_poiID, int32_t a_controllerID) {
  const auto found = std::ranges::find(m_activePeriodicPOIs, a_controllerID, &ActivePOIs::controllerID);
  // The controller's entry stays even when its last point goes; GetActivePeriodicPOIsForController
  // then returns an empty list instead of null.
  if (found != m_activePeriodicPOIs.end()) std::erase(found->pois, a_poiID);
}

// --- Points of interest ---

MapPOIData* RegionData::LookupPOIByID(int32_t a_poiID) const {
  const auto found = std::ranges::find(m_pois, a_poiID, &MapPOIData::TemplateID);
  return found == m_pois.end() ? nullptr : found->Get();
}

template <class Test>
int32_t RegionData::Count(const Test& a_test) const {
  return static_cast<int32_t>(std::ranges::count_if(m_pois, [&](const auto& a_poi) { return a_test(*a_poi); }));
}

// An exhaustion template id of 0 or less counts as none. A point whose template can't be found is
// left out.
static bool IsNonExhaustionMainline(const MapPOIData& a_poi) {
  const MapPOITemplate* kind = a_poi.Template();
  return kind && kind->m_isMainline && !kind->IsPeriodicPOI() && kind->m_exhaustionTemplateID < 1;
}

int32_t RegionData::CompletedPOIAmount() const {
  return Count([](const MapPOIData& a_poi) { return a_poi.IsCompleted(); });
}
int32_t RegionData::UnlockedPOIAmount() const {
  return Count([](const MapPOIData& a_poi) { return a_poi.IsUnlocked(); });
}
int32_t RegionData::AvailablePOIAmount() const {
  return Count([](const MapPOIData& a_poi) { return a_poi.IsAvailable; });
}
int32_t RegionData::NumNonExhaustionMainlinePOIs() const {
  return Count(IsNonExhaustionMainline);
}
int32_t RegionData::CompletedNonExhaustionMainlinePOIAmount() const {
  // This narrows the test of NumNonExhaustionMainlinePOIs, so the result can't exceed that total.
  return Count([](const MapPOIData& a_poi) { return IsNonExhaustionMainline(a_poi) && a_poi.IsCompleted(); });
}

}  // namespace qorv
