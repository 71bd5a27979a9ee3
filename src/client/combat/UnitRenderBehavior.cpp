#include "client/combat/UnitRenderBehavior.h"

#include "assets/AssetCacher.h"
#include "client/combat/CombatIconDisplay.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/combat/UnitAnimParams.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/effects/ClientAttackEffects.h"
#include "client/effects/UnitParticleBehavior.h"
#include "client/start/ClientConstants.h"
#include "client/town/OwnersColors.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorld_CombatDragInfo.h"
#include "ui/combat/InWorld_Healthbar.h"

namespace qorv {

QORV_DESCRIBE(UnitRenderBehavior) {
  QORV_FIELDS(m_chatNodeAnchor, m_effectAttachNodes);
}

LogSubSystem& UnitRenderBehavior::SubSys = LogSubSystem::Create("UnitRenderBehavior", LogLevel::All);

UnitRenderBehavior::UnitRenderBehavior() = default;
UnitRenderBehavior::~UnitRenderBehavior() = default;

UnitRenderBehavior* UnitRenderBehavior::Of(const UnitInstance* a_unit) {
  return a_unit ? dynamic_cast<UnitRenderBehavior*>(a_unit->UnitRenderBehavior().Get()) : nullptr;
}

// --- Unit and model ---

UnitInstance* UnitRenderBehavior::Unit() const {
  return m_unit.Get();
}
void UnitRenderBehavior::SetUnit(UnitInstance* a_unit) {
  m_unit = a_unit;
}
UnitOffsetSettings* UnitRenderBehavior::UnitSettings() const {
  return m_unitSettings.Get();
}
void UnitRenderBehavior::SetUnitSettings(UnitOffsetSettings* a_model) {
  m_unitSettings = a_model;
}
void UnitRenderBehavior::SetTintCurveBehaviour(TintCurveBehaviour* a_tint) {
  m_tintCurve = a_tint;
}
Animator* UnitRenderBehavior::Animator() const {
  return m_unitSettings ? m_unitSettings->ObjectAnimator() : nullptr;
}
ClientAttackEffects* UnitRenderBehavior::ClientFX() const {
  return m_unitSettings ? m_unitSettings->ClientFX() : nullptr;
}
SceneObject* UnitRenderBehavior::ChatNodeTransform() const {
  SceneObject* node = m_unitSettings ? m_unitSettings->ChatNode() : nullptr;
  return node ? node : &Owner();
}
SceneObject* UnitRenderBehavior::TargetNode() const {
  SceneObject* node = m_unitSettings ? m_unitSettings->TargetNode() : nullptr;
  return node ? node : &Owner();
}
SceneObject* UnitRenderBehavior::GetChatNode() const {
  SceneObject* node = m_unitSettings ? m_unitSettings->ChatNode() : nullptr;
  return node ? node : m_chatNodeAnchor.Get();
}
std::optional<Vector3> UnitRenderBehavior::GetChatNodePosition() const {
  const SceneObject* node = GetChatNode();
  return node ? std::optional(node->Position()) : std::nullopt;
}
SceneObject* UnitRenderBehavior::GetAttachNode(const std::string& a_name, int32_t a_effectIndex, Vector3 a_location) {
  SceneObject* node = m_unitSettings ? m_unitSettings->GetAttachNode(a_name, a_effectIndex, a_location) : nullptr;
  return node ? node : AttachNodeInfo::GetAttachNodeFromList(m_effectAttachNodes, a_name, a_effectIndex, a_location);
}

// --- Position and visibility ---

// Also returns true without a model, because the battle must continue in the same way.
bool UnitRenderBehavior::CreateModel(int32_t a_prefabID) {
  m_unitSettings = GameObjectPool::GetFromPool<UnitOffsetSettings>(a_prefabID);
  m_tintCurve = nullptr;
  if (!m_unitSettings) return true;
  SceneObject& model = m_unitSettings->Owner();
  model.SetPosition(Owner().Position());
  model.SetRotation(Owner().Rotation());
  model.SetParent(&Owner(), Keep::World);
  model.SetActive(true);
  m_tintCurve = model.Get<TintCurveBehaviour>();
  using enum TargetableInstance::BattleSide;  // in a cinematic, all units have the color of the town's side
  if (m_unit) ShowOwner(model, m_unit->IsInCinematicMode() ? Defender : m_unit->Side());
  return true;
}

void UnitRenderBehavior::PlaceInTown(const std::string& a_objectName) {
  Owner().SetName(a_objectName);
  Owner().SetParent(TownClientManager::UnitContainer.Get(), Keep::World);
}

void UnitRenderBehavior::OnFrame() {
  // If a unit was reused, it may already have another view while this one is still being removed.
  if (!m_unit || !m_unit->AddedToWorld || m_unit->UnitRenderBehavior().Get() != this) return;
  if (!m_initialized) Init();
  SyncPositionAndRotation();
}

void UnitRenderBehavior::SyncPositionAndRotation() {
  if (!m_unit) return;
  const Quaternion yaw = Quaternion::FromEuler({0, FixedMath::ToDeg(m_unit->Rotation()), 0});
  SceneObject* turned = m_unitSettings ? m_unitSettings->RotationTransform() : nullptr;
  if (turned) {
    turned->SetLocalRotation(yaw);
  } else {
    Owner().SetRotation(yaw);
  }
  if (SceneObject* pitched = m_unitSettings ? m_unitSettings->PitchTransform() : nullptr) {
    pitched->SetLocalRotation(Quaternion::FromEuler({FixedMath::ToDeg(m_unit->Pitch()), 0, 0}));
  }
  Owner().SetPosition(m_unit->Position().ToVector());
}

void UnitRenderBehavior::Init() {
  InitUnit();
  OnStart();
  m_initialized = true;
  Start(SetSpawnedFlagCR());
}

void UnitRenderBehavior::InitUnit() {
  if (qorv::Animator* animator = Animator()) {
    animator->speed = static_cast<float>(m_unit->Game->Logic->FrameRateMultiplier);
    UIUtils::SetTrigger(animator, UnitAnimParams::ACTIVE);
  }
  if (!m_iconDisplay) m_iconDisplay = New<CombatIconDisplay>();
}

void UnitRenderBehavior::OnStart() {
  if (m_unit->Template() && !m_unit->Template()->LevelData.empty()) {
    CombatEffectsHelper::PlayPresentationEffects(m_unit.Get(), m_unit.Get(),
                                                 m_unit->Template()->LevelData[0]->SpawnEffects());
  }
  UIUtils::SetBool(Animator(), UnitAnimParams::COMBAT_MODE, true);
  MakeIconContainer();
}

void UnitRenderBehavior::MakeIconContainer() {
  m_iconDisplay->CreateIconContainer(m_unitSettings ? &m_unitSettings->Owner() : &Owner(),
                                     ChatNodeTransform()->Position());
}

Routine UnitRenderBehavior::SetSpawnedFlagCR() {
  const auto isWaiting = [this] {
    const qorv::Animator* animator = Animator();
    return !m_unit || !m_unit->AddedToWorld || !animator || !animator->Running();
  };
  while (isWaiting()) co_await NextFrame();
  co_await EndOfFrame();
  UIUtils::SetBool(Animator(), UnitAnimParams::SPAWNED, true);
}

void UnitRenderBehavior::OnEnabled() {
  UIUtils::SetTrigger(Animator(), UnitAnimParams::ACTIVE);
  if (!m_unit) return;
  UIUtils::SetBool(Animator(), UnitAnimParams::COMBAT_MODE, m_unit->UseCombatAnims());
  UIUtils::SetBool(Animator(), UnitAnimParams::SPAWNED, m_unit->AddedToWorld);
}
void UnitRenderBehavior::OnDisabled() {
  m_moving = false;
}
void UnitRenderBehavior::OnDestroyed() {
  m_unit = nullptr;  // break the reference cycle
}

void UnitRenderBehavior::ShowUnit(bool a_show) {
  ShowRenderers(a_show);
  if (m_unitSettings) m_unitSettings->Owner().SetActive(a_show);
  Owner().SetActive(a_show);
}

void UnitRenderBehavior::ShowRenderers(bool a_show) {
  if (m_unitSettings) {
    m_unitSettings->ShowRenderers(a_show);
    for (const Ref<UnitParticleBehavior>& particles : m_unitSettings->ParticleBehaviors()) {
      if (particles && !a_show) particles->DetatchParticles();
    }
  }
  ShowShadow(a_show);
}

void UnitRenderBehavior::ShowShadow(bool a_show) {
  if (m_unitSettings) m_unitSettings->EnableShadow(a_show);
}

void UnitRenderBehavior::SetupShadowForUIRendering(const UnitOffsetSettings& a_settings, Vector3 a_offset) {
  Drawn* shadow = a_settings.ShadowRenderer();
  if (!shadow) return;
  shadow->Owner().SetActive(true);
  shadow->SetSortingLayer(std::string(ClientConstants::SORTINGLAYER_UI_FX));
  shadow->Owner().SetLocalPosition(shadow->Owner().LocalPosition() + a_offset);
}

void UnitRenderBehavior::SetSpawnAnimatorTrigger() {
  UIUtils::SetTrigger(Animator(), UnitAnimParams::SPAWN);
}

void UnitRenderBehavior::SetState(Enums::UnitStates a_state) {
  static const NameHash s_stateFlags[] = {"None", "Speaking", "Celebrating", "Dead", "Upgrading"};
  if (!m_initialized || a_state == m_currState || !Animator()) return;
  for (const Enums::UnitStates state : SupportedAnimStates()) {
    UIUtils::SetBool(Animator(), s_stateFlags[static_cast<size_t>(state)], state == a_state);
  }
  m_currState = a_state;
}

// --- Actions of the unit ---

void UnitRenderBehavior::SetAnimMoving(bool a_moving) {
  if (a_moving == m_moving || !Owner().Shown()) return;
  UIUtils::SetBool(Animator(), UnitAnimParams::MOVING, a_moving);
  m_moving = a_moving;
}

void UnitRenderBehavior::StartJumpAnim() {
  if (m_unit && m_unit->Template() && !m_unit->Template()->LevelData.empty()) {
    CombatEffectsHelper::PlayPresentationEffects(m_unit.Get(), m_unit.Get(),
                                                 m_unit->Template()->LevelData[0]->JumpEffects());
  }
  UIUtils::SetTrigger(Animator(), UnitAnimParams::JUMP_START);
}
void UnitRenderBehavior::SetAnimatorSpeed(FixedValue a_ratio) {
  if (qorv::Animator* animator = Animator(); animator && m_unit) {
    animator->speed = (a_ratio * FixedValue(m_unit->Game->Logic->FrameRateMultiplier)).ToFloat();
  }
}
void UnitRenderBehavior::EndJumpAnim() {
  UIUtils::SetTrigger(Animator(), UnitAnimParams::JUMP_END);
  SetAnimatorSpeed(FixedValue::ONE);
}

void UnitRenderBehavior::PlaySingleAttack() {
  UIUtils::SetInteger(Animator(), UnitAnimParams::SELECTOR, 0);
  UIUtils::SetTrigger(Animator(), UnitAnimParams::ATTACK);
}
void UnitRenderBehavior::PlayMultipleAttacks(const std::vector<Ref<TargetableInstance>>& a_targets) {
  const ClientAttackEffects* effects = ClientFX();
  for (size_t i = 0; effects && i < a_targets.size(); ++i) {
    ClientAttackEffects::Data* attack = effects->GetAttackEffectData(static_cast<int32_t>(i));
    if (attack && attack->HasValidAnimTrigger()) UIUtils::SetTrigger(Animator(), attack->AnimTriggerID());
  }
}
void UnitRenderBehavior::PlayCinematicAnimation(const std::string& a_name) {
  UIUtils::SetTrigger(Animator(), a_name);
}

// --- Health ---

void UnitRenderBehavior::DisplayHealthbar() {
  if (m_healthDisplay) return;
  // A shield can be applied after the battle. It must not create a new health bar.
  if (!m_unit || !m_unit->Game->Combat || !m_unit->Game->Combat->InCombat()) return;
  m_healthDisplay = UIManager::Get().OpenUI<InWorld_Healthbar>(GameSettings::Screens().HealthbarTID());
  if (!m_healthDisplay) return;
  m_healthDisplay->Owner().MoveFirst();
  const bool isFriend = m_unit->Side() == TargetableInstance::BattleSide::Attacker;
  m_healthDisplay->ShowHealthBar(ChatNodeTransform(), isFriend ? HealthBarType::FriendlyUnit : HealthBarType::EnemyUnit,
                                 -1, Enums::RARITY::COMMON);
}

void UnitRenderBehavior::UpdateHealthBar(bool a_easeIn) {
  if (!m_healthDisplay || !m_unit) return;
  const float fill = static_cast<float>(m_unit->HP) / static_cast<float>(m_unit->MaxHP());
  if (a_easeIn) {
    m_healthDisplay->SetFill(fill, m_unit->HP);
  } else {
    m_healthDisplay->SetFillDirect(fill, m_unit->HP);
  }
}

void UnitRenderBehavior::NotifyHealthBarChanged() {
  DisplayHealthbar();
  UpdateHealthBar(false);
}
void UnitRenderBehavior::ShowHealthBar(bool a_show) {
  UIUtils::SetActive(m_healthDisplay, a_show);
}
void UnitRenderBehavior::HideHealthbar() {
  if (m_healthDisplay) m_healthDisplay->HideUI(false);
  m_healthDisplay = nullptr;
}

void UnitRenderBehavior::SetShieldPercent(float a_percent) {
  const bool isShown = a_percent > 0 && m_isShielded;
  if (isShown) DisplayHealthbar();
  if (m_healthDisplay) m_healthDisplay->SetShieldFill(isShown ? a_percent : 0);
}
void UnitRenderBehavior::OnShieldApplied() {
  m_isShielded = true;
  StartTintCurve("Shielded", -1);
}
void UnitRenderBehavior::OnShieldRemoved() {
  m_isShielded = false;
  StopTintCurve("Shielded");
}

// --- Status effects ---

void UnitRenderBehavior::OnStunStart() {
  const GameDataContainer* data = GameDataContainer::Instance();
  if (!m_stunnedFxInstance && data) {
    m_stunnedFxInstance = AssetCacher::Get().InstantiateSceneObject(data->m_stunnedCitizenFXTID);
    if (m_stunnedFxInstance) {
      m_stunnedFxInstance->SetPosition(ChatNodeTransform()->Position());
      m_stunnedFxInstance->SetParent(&Owner(), Keep::World);
    }
  }
  StartTintCurve("Stun", -1);
}
void UnitRenderBehavior::OnStunEnd() {
  DestroyStunnedFX();
  StopTintCurve("Stun");
}
void UnitRenderBehavior::DestroyStunnedFX() {
  Destroy(m_stunnedFxInstance.Get());
  m_stunnedFxInstance = nullptr;
}
void UnitRenderBehavior::OnTauntStart() {
  StartTintCurve("Taunted", -1);
}
void UnitRenderBehavior::OnTauntEnd() {
  StopTintCurve("Taunted");
}

void UnitRenderBehavior::StartTintCurve(const std::string& a_name, float a_duration) {
  if (m_tintCurve) m_tintCurve->SetActiveCurve(a_name, a_duration);
}
void UnitRenderBehavior::StopTintCurve(const std::string& a_name) {
  if (m_tintCurve) m_tintCurve->StopTintCurveByName(a_name);
}

void UnitRenderBehavior::ShowCombatIcon(int32_t a_iconTID) {
  if (a_iconTID > 0) Start(ShowCombatIconCR(a_iconTID));
}
Routine UnitRenderBehavior::ShowCombatIconCR(int32_t a_iconTID) {
  while (!m_iconDisplay || !m_initialized) co_await NextFrame();
  m_iconDisplay->ShowCombatIcon(a_iconTID, true);
}
void UnitRenderBehavior::ApplyStatusEffectForDuration(int32_t a_iconTID, float a_seconds) {
  ShowCombatIcon(a_iconTID);
  StartTintCurve("SetBonus", a_seconds);
}

}  // namespace qorv
