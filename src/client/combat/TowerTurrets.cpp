#include "client/combat/TowerTurrets.h"

#include <algorithm>
#include <cmath>

#include "client/effects/AutoReturnToPool.h"
#include "client/sound/AudioManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/scene/Transform_Extension.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(GunTowerClientData) {
  QORV_FIELDS(m_minPitch, m_maxPitch);
}
QORV_DESCRIBE(BunkerTowerClientData) {}
QORV_DESCRIBE(ArtilleryTowerClientData) {
  QORV_FIELDS(m_targetIndicatorFXID);
}

// --- Turret ---

// Returns the shortest rotation, greater than -180 and at most 180 degrees.
static float AngleBetween(float a_from, float a_to) {
  const float angle = std::remainder(a_to - a_from, 360.0f);
  return angle == -180 ? 180 : angle;
}

void Turret::SetNodes(SceneObject* a_yaw, SceneObject* a_pitch) {
  m_yawTransform = a_yaw;
  m_pitchTransform = a_pitch;
  m_yawBase = a_yaw ? a_yaw->LocalAngles() : Vector3();
  m_pitchBase = a_pitch ? a_pitch->LocalAngles() : Vector3();
}

void Turret::Turn(float a_pitch, float a_yaw, int32_t a_degreesPerSecond) {
  constexpr float c_shortestTurn = 0.1f, c_heardTurn = 30;
  m_initPitch = m_currPitch;
  m_initYaw = m_currYaw;
  m_deltaPitch = AngleBetween(m_currPitch, a_pitch);
  m_deltaYaw = AngleBetween(m_currYaw, a_yaw);
  const float angle = std::max(std::abs(m_deltaPitch), std::abs(m_deltaYaw));
  const float speed = static_cast<float>(std::max(a_degreesPerSecond, 1));
  m_turnTime = std::max(c_shortestTurn, angle / speed);
  if (angle > c_heardTurn && m_yawTransform && AudioManager::HasInstance()) {
    AudioManager::Instance()->Play(m_yawTransform.Get(), "TOWER_Turn");
  }
  m_curvePos = 0;
}

void Turret::UpdateTick() {
  constexpr float c_tickSeconds = 1 / 30.0f;
  if (m_turnTime > 0) {
    m_curvePos += c_tickSeconds;
    const TownClientManager* town = TownClientManager::Instance();
    const float time = std::min(m_curvePos / m_turnTime, 1.0f);
    const float share = town && !town->m_gunTowerSlewCurve.keys.empty() ? town->m_gunTowerSlewCurve.At(time) : time;
    m_currPitch = m_initPitch + share * m_deltaPitch;
    m_currYaw = m_initYaw + share * m_deltaYaw;
    if (share >= 1) m_turnTime = 0;
  }
  Write();
}

void Turret::Jump(float a_pitch, float a_yaw) {
  m_currPitch += AngleBetween(m_currPitch, a_pitch);
  m_currYaw += AngleBetween(m_currYaw, a_yaw);
  m_turnTime = 0;
  Write();
}

void Turret::Write() const {
  if (m_yawTransform) m_yawTransform->SetLocalAngles(m_yawBase - Vector3(0, m_currYaw, 0));
  if (m_pitchTransform) m_pitchTransform->SetLocalAngles(m_pitchBase - Vector3(m_currPitch, 0, 0));
}

// --- GunTowerClientData ---

static SceneObject* NewNode(const char* a_name, SceneObject* a_parent, Vector3 a_at) {
  SceneObject* node = SceneObject::New(a_name, a_parent);
  node->SetLocalPosition(a_at);
  return node;
}

void GunTowerClientData::OnStart() {
  TowerClientData::OnStart();
  SceneObject* yaw = TransformUtils::FindNode(&Owner(), "CODE_ROTATION");
  SceneObject* pitch = TransformUtils::FindNode(&Owner(), "CODE_PITCH");
  if (!yaw && !pitch) {
    yaw = NewNode("CODE_ROTATION", &Owner(), {0, 8, 0});
    pitch = NewNode("CODE_PITCH", yaw, {});
  }
  m_turret.SetNodes(yaw, pitch);
  m_projNode = TransformUtils::FindNode(&Owner(), "ProjNode");
  if (!m_projNode) m_projNode = NewNode("ProjNode", pitch ? pitch : yaw, {0, 4, 0});
  SceneObject* parent = Owner().Parent();
  if (parent && parent->Parent()) parent->Parent()->SetLocalRotation({});
}

// TowerControl measures the yaw in the opposite direction.
void GunTowerClientData::TurnToTarget(int32_t /*a_gunIndex*/, float a_yaw, float a_pitch) {
  if (m_tower) m_turret.Turn(a_pitch, -a_yaw, m_tower->Template().m_maxRotSpeed);
}
void GunTowerClientData::TurnTo(float a_pitch, float a_yaw) {
  m_turret.Jump(std::clamp(a_pitch, m_minPitch, m_maxPitch), a_yaw);
}
void GunTowerClientData::EndCombat() {
  TowerClientData::EndCombat();
  TurnTo(0, 0);
}

// --- BunkerTowerClientData ---

void BunkerTowerClientData::OnStart() {
  const auto find = [this](const char* a_name) { return TransformUtils::FindNode(&Owner(), a_name); };
  m_top.SetNodes(find("CODE_ROTATION_2"), find("CODE_PITCH_2"));
  m_bottom.SetNodes(find("CODE_ROTATION"), find("CODE_PITCH"));
  for (Turret* floor : {&m_top, &m_bottom}) floor->SetAngles(0, -floor->YawBase().y);
  m_effectOrigin = {find("ProjNode_00"), find("ProjNode_01")};
}
void BunkerTowerClientData::Fire(int32_t a_gunIndex) {
  UIUtils::SetTrigger(Animator(), FloorOf(a_gunIndex) == GunFloor::Bottom ? "Attack_1" : "Attack_2");
}
void BunkerTowerClientData::TurnToTarget(int32_t a_gunIndex, float a_yaw, float a_pitch) {
  Turret& floor = FloorOf(a_gunIndex) == GunFloor::Bottom ? m_bottom : m_top;
  if (m_tower) floor.Turn(a_pitch, -a_yaw, m_tower->Template().m_maxRotSpeed);
}
void BunkerTowerClientData::UpdateTick() {
  m_top.UpdateTick();
  m_bottom.UpdateTick();
}

// --- ArtilleryTowerClientData ---

ArtilleryTowerClientData::ArtilleryTowerClientData() = default;
ArtilleryTowerClientData::~ArtilleryTowerClientData() = default;

void ArtilleryTowerClientData::Initialize(TowerControl& a_tower) {
  if (m_tower) m_tower->TargetAcquired.Remove(this, &ArtilleryTowerClientData::TargetAcquired);
  GunTowerClientData::Initialize(a_tower);
  a_tower.TargetAcquired.Add(this, &ArtilleryTowerClientData::TargetAcquired);
}

void ArtilleryTowerClientData::StartCombat() {
  GunTowerClientData::StartCombat();
  m_supportBuildings.clear();
  if (!m_tower || !As<BuildingDataArtilleryDefenseTower>(m_towerData)) return;
  for (const int32_t id : m_towerData->SupportAndTargetBuildingIDs()) {
    BuildingInstance* building = m_building->Game->CurrentTown->GetBuildingById(id);
    if (!building) continue;
    SceneObject* object = building->ViewObject();
    SceneObject* node = TransformUtils::FindNode(object, "FX_NODE_00");
    m_supportBuildings.push_back({building, node ? node : object});
  }
}
void ArtilleryTowerClientData::EndCombat() {
  GunTowerClientData::EndCombat();
  m_supportBuildings.clear();
  m_currentTarget = nullptr;
}

void ArtilleryTowerClientData::TargetAcquired(TargetableInstance* a_target) {
  if (m_currentTarget == a_target) return;
  m_currentTarget = a_target;
  if (a_target) Start(MarkWhenInRangeCR(a_target));
}
Routine ArtilleryTowerClientData::MarkWhenInRangeCR(Ref<TargetableInstance> a_target) {
  const auto isAwaited = [&] { return m_tower && m_currentTarget == a_target && a_target->HP >= 1; };
  while (isAwaited() && !m_tower->TargetInRangeArtilleryTargets(*a_target)) co_await NextFrame();
  if (!isAwaited()) co_return;
  Mark(*a_target);
  m_currentTarget = nullptr;
}
void ArtilleryTowerClientData::Mark(const TargetableInstance& a_target) {
  const auto distance = [&](const ArtilleryTargetClientData& a_place) {
    return a_place.m_targetInstance->DistanceFromPoint(a_target.Position());
  };
  const auto nearest = std::ranges::min_element(m_supportBuildings, {}, distance);
  if (nearest == m_supportBuildings.end() || !nearest->m_targetFxNode) return;
  auto* marker = GameObjectPool::GetFromPool<AutoReturnToPool>(m_targetIndicatorFXID);
  if (!marker) return;
  marker->Owner().SetActive(true);
  marker->Owner().SetParent(nearest->m_targetFxNode.Get(), Keep::Local);
}

}  // namespace qorv
