// The part of BuildingRenderBehavior for battles and cinematics.
#include "assets/AssetCacher.h"
#include "client/buildings/BuildingClientMeshData.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/BuildingTints.h"
#include "client/combat/CombatIconDisplay.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/combat/TowerClientData.h"
#include "client/sound/AudioManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "foundation/math/FixedMath.h"
#include "foundation/time/Clock.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/ports/TowerViewPort.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorld_Healthbar.h"

namespace qorv {

static constexpr const char* c_impactNode = "ImpactNode";

// Allows at most two short flashes per second. A building can be hit many times a second, and rapid flashing is harmful
// to the eyes.
void BuildingRenderBehavior::StartTintCurve(const std::string& a_name, float a_duration) {
  constexpr float c_flash = 0.5f;
  constexpr float c_pause = 0.5f;
  TintCurveBehaviour* tint = TintCurve();
  const bool isFlash = a_duration >= 0 && a_duration < c_flash;
  if (!tint || (isFlash && Clock::Game() < m_nextFlash)) return;
  if (isFlash) m_nextFlash = Clock::Game() + c_pause;
  tint->SetActiveCurve(a_name, a_duration);
}
void BuildingRenderBehavior::StopTintCurve(const std::string& a_name) {
  if (TintCurveBehaviour* tint = TintCurve()) tint->StopTintCurveByName(a_name);
}

void BuildingRenderBehavior::EnterCombat() {
  RemoveIdleUnit();
  if (m_instance && !m_instance->IsWall() && ChatNode) {
    m_iconDisplay->CreateIconContainer(ChatNode.Get(), ChatNode->Position());
  }
}
void BuildingRenderBehavior::ExitCombat() {
  DestroyLevel();
  m_iconDisplay->ReleaseObjectsToPool();
}

// --- Hits and repairs ---

void BuildingRenderBehavior::ShowHealthOfHit(float a_shieldPercent) {
  if (!m_healthDisplay || !m_healthDisplay->Owner().Shown()) ShowHealthbar();
  UpdateHealthBar(false, a_shieldPercent);
}
void BuildingRenderBehavior::OnDamageApplied() {
  ShowHealthOfHit(-1);
  if (m_meshAnim) m_meshAnim->Play("ENV_BLD_Base_GetHit");
  RefreshAppearance(true);
}
void BuildingRenderBehavior::OnShieldDamageApplied(float a_shieldPercent) {
  ShowHealthOfHit(a_shieldPercent);
  if (AudioManager* audio = AudioManager::Instance()) audio->Play(this, "FX_ShieldHit");
}
void BuildingRenderBehavior::OnHealthUp() {
  const BuildingData* data = m_instance ? m_instance->Data.Get() : nullptr;
  if (!data || dynamic_cast<const BuildingDataDefenseTower*>(data) ||
      dynamic_cast<const BuildingDataTowerSupport*>(data)) {
    return;
  }
  StartTintCurve(HealthUpTintCurve, 1);
  const Ref<SceneObject> effect = AssetCacher::Get().CacheAsset(GameSettings::Screens().HealthUpTID());
  if (effect && ChatNode) SceneObject::Clone(*effect, ChatNode.Get());
}

// --- Shield ---

void BuildingRenderBehavior::OnShieldApplied() {
  m_isShielded = true;
  if (!m_shieldObject) m_shieldObject = CreateShieldObject();
  StartTintCurve("Shielded", -1);
}
void BuildingRenderBehavior::OnShieldRemoved() {
  m_isShielded = false;
  if (m_shieldObject) {
    UnregisterAttachNodeOverrides(c_impactNode);
    Destroy(&m_shieldObject->Owner());
    m_shieldObject = nullptr;
  }
  StopTintCurve("Shielded");
}
void BuildingRenderBehavior::ShowShield() {
  if (!m_instance || m_instance->IsDestroyed()) return;
  if (m_shieldObject) UIUtils::SetTrigger(m_shieldObject->Animator(), SHIELD_ON_TRIGGER);
  StartTintCurve("Shielded", -1);
}
void BuildingRenderBehavior::HideShield() {
  if (m_shieldObject) UIUtils::SetTrigger(m_shieldObject->Animator(), SHIELD_OFF_TRIGGER);
  StopTintCurve("Shielded");
}

static void AddImpactNodeRing(SceneObject& a_object, int32_t a_radius, FixedValue a_height,
                              std::vector<Ref<SceneObject>>& a_impactNodes) {
  if (a_radius < 1) return;
  const FixedValue share = a_height / (FixedValue(a_radius) * TownClientManager::TILE_SIZE);
  const FixedValue radius = FixedMath::Cos(FixedMath::Asin(share)) * TownClientManager::TILE_SIZE;
  const FixedValue height = a_height / FixedValue(a_radius);
  for (int32_t i = 0; i < a_radius; ++i) {
    const int32_t angle = i * (FixedMath::c_divsPerCircle / a_radius);
    SceneObject* node =
        SceneObject::New("ImpactNode_" + std::to_string(a_height.ToInt()) + "_" + std::to_string(i), &a_object);
    node->SetLocalPosition(
        {(FixedMath::Cos(angle) * radius).ToFloat(), height.ToFloat(), (FixedMath::Sin(angle) * radius).ToFloat()});
    a_impactNodes.push_back(node);
  }
}

ShieldComponentGather* BuildingRenderBehavior::CreateShieldObject() {
  const TownClientManager* town = TownClientManager::Instance();
  const int32_t width = m_template->Dimension.X;
  SceneObject* object = town ? CreateInstanceFromPrefabArray(town->m_buildingShields, width) : nullptr;
  auto* shield = object ? object->Get<ShieldComponentGather>() : nullptr;
  if (!shield) {
    Destroy(object);
    return nullptr;
  }
  object->SetPosition(Owner().Position());
  object->SetName("Shield " + m_instance->DebugName());
  const int32_t ring = width < 2 ? 1 : width / 2;
  std::vector<Ref<SceneObject>> nodes;
  AddImpactNodeRing(*object, ring, GROUND_NODE_OFFSET, nodes);
  if (ring > 2) AddImpactNodeRing(*object, ring, FLYER_NODE_OFFSET, nodes);
  nodes.push_back(SceneObject::New("ImpactNode_Top", object));
  nodes.back()->SetLocalPosition({0, 11, 0});
  RegisterAttachNodeOverrides(c_impactNode, std::move(nodes));
  return shield;
}

// --- Status effects ---

Ref<Animator> BuildingRenderBehavior::TowerAnimator() const {
  return m_baseMesh && As<TowerDataTemplate>(m_template.Get()) ? m_baseMesh->Animator() : nullptr;
}
void BuildingRenderBehavior::DisplayStunnedFX() {
  if (m_stunnedFxInstance) return;
  const GameDataContainer* data = GameDataContainer::Instance();
  const int32_t tid = data ? data->m_stunnedTowerFXTID : 0;
  if (tid != 0) {
    m_stunnedFxInstance = AssetCacher::Get().InstantiateSceneObject(tid, ChatNode ? ChatNode.Get() : &Owner());
  }
  UIUtils::SetEnabled(TowerAnimator(), false);
  StartTintCurve("Stun", -1);
}
void BuildingRenderBehavior::RemoveStunnedFX() {
  Destroy(m_stunnedFxInstance);
  m_stunnedFxInstance = nullptr;
  UIUtils::SetEnabled(TowerAnimator(), true);
  StopTintCurve("Stun");
}
void BuildingRenderBehavior::DisplayTauntedFX() {
  StartTintCurve("Taunted", -1);
}
void BuildingRenderBehavior::RemoveTauntedFX() {
  StopTintCurve("Taunted");
}
void BuildingRenderBehavior::ShowStatusEffectIndicator(int32_t a_iconTID) {
  m_iconDisplay->ShowCombatIcon(a_iconTID, false);
}

// --- Cinematics ---

void BuildingRenderBehavior::EnterCinematicMode(float a_destroyBuildingDelay) {
  if (!m_instance) return;
  if (!As<TowerDataTemplate>(m_template.Get())) {
    HideHealthbar();
  } else if (TowerClientData() && m_instance->TowerControl) {
    // A cinematic may move the tower before any battle has initialized it.
    m_towerClientData->Initialize(*m_instance->TowerControl);
    m_instance->TowerControl->SetView(m_towerClientData);
  }
  if (a_destroyBuildingDelay >= 0 && m_instance->HP > 0 && !m_instance->IsWall()) {
    Start(CollapseCR(a_destroyBuildingDelay));
  }
}
Routine BuildingRenderBehavior::CollapseCR(float a_delay) {
  co_await RealSeconds(a_delay);
  if (!m_instance) co_return;
  m_instance->HP = 0;
  RefreshAppearance(false);
  if (m_instance->TowerControl) m_instance->TowerControl->View().DestroyPersistantActiveEffects(false);
}
void BuildingRenderBehavior::ExitCinematicMode() {
  if (!m_instance) return;
  if (As<TowerDataTemplate>(m_template.Get())) {
    if (!m_instance->TowerControl) return;
    m_instance->TowerControl->ResetRotation();
    if (TowerClientData()) m_towerClientData->ResetRotation();
  } else if (m_instance->Data->StarBuilding()) {
    ShowHealthbar();
  }
}

// --- Attach nodes for effects ---

SceneObject* BuildingRenderBehavior::GetAttachNode(const std::string& a_nodeName, int32_t a_effectIndex,
                                                   Vector3 a_location) {
  return AttachNodeInfo::GetAttachNodeFromList(m_effectAttachNodes, a_nodeName, a_effectIndex, a_location);
}
void BuildingRenderBehavior::RegisterAttachNodeOverrides(const std::string& a_nodeKey,
                                                         std::vector<Ref<SceneObject>> a_transforms) {
  AttachNodeInfo::RegisterOverrideTransforms(m_effectAttachNodes, a_nodeKey, std::move(a_transforms));
}
void BuildingRenderBehavior::UnregisterAttachNodeOverrides(const std::string& a_nodeKey) {
  AttachNodeInfo::UnregisterOverrideTransforms(m_effectAttachNodes, a_nodeKey);
}
std::optional<Vector3> BuildingRenderBehavior::GetChatNodePosition() const {
  return m_chatNodeAnchor ? std::optional(m_chatNodeAnchor->Position()) : std::nullopt;
}

}  // namespace qorv
