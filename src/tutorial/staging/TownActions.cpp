/*
 * Runs tutorial steps on the maps, in the town and in a fight. Stalled meteors and the forced PvP
 * location last from Start to CleanUp, while the steps for news, acquired units, animations and
 * meteor rewards act once in Start and undo nothing. Walking a citizen is spread over the whole
 * step: CanStart takes control of him, Start sends him off, and CheckResult watches the walk. It
 * reports success from the first call, so the stop and the turn happen only if it is called again.
 */
#include "tutorial/staging/TownActions.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMapClientManager.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/TutorialPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/News.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(StallRegionMeteorsAction) {}
QORV_DESCRIBE(SetForcedPvPLocationAction) {
  QORV_FIELDS(m_location);
}
QORV_DESCRIBE(SetDailyNewsViewedAction) {}
QORV_DESCRIBE(RegisterEventUnitAcquiredAction) {
  QORV_FIELDS(m_rarity);
}
QORV_DESCRIBE(MoveCitizenToPointAction) {
  QORV_FIELDS(m_unitID, m_startPos, m_Endpos, m_TurnToCamera);
}
QORV_DESCRIBE(ForceCombatUnitAnimationAction) {
  QORV_FIELDS(m_unitID, m_animationName);
}
QORV_DESCRIBE(OpenMeteorAction) {
  QORV_FIELDS(m_meteorID);
}

StallRegionMeteorsAction::StallRegionMeteorsAction() = default;
StallRegionMeteorsAction::~StallRegionMeteorsAction() = default;

bool StallRegionMeteorsAction::CanStart() {
  return TutorialTargets::OpenRegionMap();
}
void StallRegionMeteorsAction::Start() {
  // Kept, so that CleanUp releases the same map that was stalled, even if another one is open by
  // then.
  m_regionMap = TutorialTargets::OpenRegionMap();
  if (m_regionMap) m_regionMap->StallMeteors = true;
}
void StallRegionMeteorsAction::CleanUp() {
  if (m_regionMap) m_regionMap->StallMeteors = false;
  m_regionMap = nullptr;
}

bool SetForcedPvPLocationAction::CanStart() {
  return WorldMapClientManager::HasInstance();
}
void SetForcedPvPLocationAction::Start() {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->SetForcedPvPLocation(m_location);
}
void SetForcedPvPLocationAction::CleanUp() {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->SetForcedPvPLocation("");
}

bool SetDailyNewsViewedAction::CanStart() {
  // The viewed mark is saved under this ID, so the step waits until there is one.
  return !LoginIDs::CID().empty();
}
void SetDailyNewsViewedAction::Start() {
  News::SaveViewed(LoginIDs::CID());
}

void RegisterEventUnitAcquiredAction::Start() {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  const int32_t lastTutorial = TutorialPort::Get().FinalInitialTutorialID();
  // A copy, so that the loop stays valid if sending or telling changes the list of citizens.
  const auto units = player->Town->AllCitizens;
  for (const Ref<CitizenData>& unit : units) {
    // Reports citizens, not templates: two citizens with the same template and the wanted rarity
    // give two actions and two mission events.
    if (!unit->Template() || unit->Template()->Rarity != m_rarity) continue;
    const auto action = New<SendTutorialUnitAcquiredAction>();
    action->m_unitID = unit->TemplateID();
    ServerActionManager::SendAction(action);

    TellMissions({New<MissionTutorialCompleteData>(lastTutorial), New<MissionUnitAcquiredData>(unit->TemplateID())},
                 ToldTo::LiveEvents);
  }
}

// --- Citizens and units ---

MoveCitizenToPointAction::MoveCitizenToPointAction() = default;
MoveCitizenToPointAction::~MoveCitizenToPointAction() = default;

bool MoveCitizenToPointAction::CanStart() {
  const TownInstance* town = Current::Town();
  m_cit = town ? town->GetActiveCitizenByID(m_unitID) : nullptr;
  if (!m_cit) return false;
  // Stop the citizen already here, so that he does not walk away while other steps of the list are not ready.
  m_cit->CinematicControl = true;
  m_cit->StopMoving();
  return true;
}
void MoveCitizenToPointAction::Start() {
  if (!m_cit) return;
  m_cit->Stop();
  m_cit->SetPosition(m_startPos);
  m_cit->MoveToTarget(FixedVector3(m_Endpos), true, false);
  m_moving = true;
  m_turning = false;
}
// Uses the flags as phases: m_moving until the citizen is near m_Endpos, then m_turning until he
// faces the camera. A distance of exactly TWO counts as arrived: with m_Endpos at (10, 0, 0) he is
// stopped at (8, 0, 0), but walks on at (7, 0, 0).
StatefulAction::ActionResult MoveCitizenToPointAction::CheckResult(GameInstance*) {
  if (!m_cit) return Succeeded;
  if (m_moving && (m_cit->Position() - FixedVector3(m_Endpos)).Magnitude() <= TWO) {
    m_cit->StopMoving();
    const QorvSimCamera* camera = QorvSimCamera::Instance();
    if (m_TurnToCamera && camera) {
      m_moving = false;
      m_turning = true;
      m_cit->TurnToFaceTarget(FixedVector3(camera->Owner().Position()));
    }
  } else if (m_turning && !m_cit->TurningToTarget()) {
    m_turning = false;
    m_cit->Stop();
  }
  return Succeeded;
}
void MoveCitizenToPointAction::CleanUp() {
  m_cit = nullptr;
}

bool ForceCombatUnitAnimationAction::CanStart() {
  // The combat check comes first, so that the town is read only during a fight. The count is used
  // as a bool: no matching unit gives false, three give true.
  return TutorialTargets::IsInCombat() &&
         std::ranges::count(Current::Town()->ActiveCombatUnits(), m_unitID,
                            [](const Ref<UnitInstance>& a_unit) { return a_unit->TemplateID(); });
}
void ForceCombatUnitAnimationAction::Start() {
  const TownInstance* town = Current::Town();
  if (!town) return;
  for (const Ref<UnitInstance>& unit : town->ActiveCombatUnits()) {
    const UnitRenderBehavior* view = UnitRenderBehavior::Of(unit.Get());
    // Several units can have the template, and each that has spawned and has a view plays the
    // animation.
    if (unit->TemplateID() == m_unitID && unit->HasSpawned() && view) UIUtils::Play(view->Animator(), m_animationName);
  }
}

void OpenMeteorAction::Start() {
  const SafeTemplate* meteor = SafeManager::Find(m_meteorID);
  // The rewards come from a SafeData made just for this call, so no stored safe is looked up. If
  // no template is found for the ID, nothing is given.
  if (meteor) New<SafeData>(*meteor, 1)->GetRewards(CrateStorageLocation::None, -1, nullptr);
}

}  // namespace qorv
