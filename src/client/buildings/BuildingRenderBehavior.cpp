#include "client/buildings/BuildingRenderBehavior.h"

#include <cmath>

#include "assets/AssetCacher.h"
#include "client/buildings/BuildingClientMeshData.h"
#include "client/buildings/BuildingDeploymentRenderer.h"
#include "client/buildings/BuildingTints.h"
#include "client/buildings/ReleaseOrDestroy.h"
#include "client/buildings/TowerRenderControllers.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/CombatIconDisplay.h"
#include "client/combat/CreateCitizenObject.h"
#include "client/combat/TowerClientData.h"
#include "client/combat/UI3DFXHelper.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/effects/AutoReturnToPool.h"
#include "client/input/InputManager.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "client/sound/AudioManager.h"
#include "client/sound/SoundBehaviours.h"
#include "client/start/ClientConstants.h"
#include "client/town/OwnersColors.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/content/TreePath.h"
#include "engine/scene/Scenes.h"
#include "engine/view/Particles.h"
#include "engine/view/RayBox.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentTemplate.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorld_Healthbar.h"
#include "ui/combat/InWorld_Level.h"

namespace qorv {

QORV_DESCRIBE(BuildingRenderBehavior) {
  QORV_FIELDS(m_buildingCollider, m_tileCollider, m_customDestroyedSiteTID, m_stopSFXOnDeath, m_chatNodeAnchor,
              m_effectAttachNodes, m_vfxInstanceInfos, m_meshRoot, m_baseMesh, ChatNode, UnitNode);
}

LogSubSystem& BuildingRenderBehavior::SubSys = LogSubSystem::Create("BuildingRenderBehavior", LogLevel::All);

BuildingRenderBehavior::BuildingRenderBehavior()
    : m_iconDisplay(New<CombatIconDisplay>()), m_deploymentRenderer(New<BuildingDeploymentRenderer>()) {}
BuildingRenderBehavior::~BuildingRenderBehavior() = default;

BuildingRenderBehavior* BuildingRenderBehavior::Of(const BuildingInstance* a_building) {
  return a_building ? dynamic_cast<BuildingRenderBehavior*>(a_building->RenderBehavior().Get()) : nullptr;
}

BuildingInstance* BuildingRenderBehavior::Instance() const {
  return m_instance.Get();
}
BuildingTemplate* BuildingRenderBehavior::Template() const {
  return m_template.Get();
}
void BuildingRenderBehavior::SetTemplate(Ref<BuildingTemplate> a_template) {
  m_template = std::move(a_template);
}
RayBox* BuildingRenderBehavior::BuildingCollider() const {
  return m_buildingCollider.Get();
}
void BuildingRenderBehavior::SetBuildingCollider(RayBox* a_collider) {
  m_buildingCollider = a_collider;
}
RayBox* BuildingRenderBehavior::TileCollider() const {
  return m_tileCollider.Get();
}
void BuildingRenderBehavior::SetTileCollider(RayBox* a_collider) {
  m_tileCollider = a_collider;
}

qorv::TowerClientData* BuildingRenderBehavior::TowerClientData() {
  if (!m_towerClientData && As<TowerDataTemplate>(m_template.Get())) {
    m_towerClientData = Owner().Get<qorv::TowerClientData>();
  }
  return m_towerClientData.Get();
}
TintCurveBehaviour* BuildingRenderBehavior::TintCurve() {
  if (!m_tintCurve) m_tintCurve = Owner().Get<TintCurveBehaviour>();
  return m_tintCurve.Get();
}

static EnvironmentInstance* Environment() {
  const TownClientManager* town = TownClientManager::Instance();
  return town && town->Renderer() ? town->Renderer()->Environment() : nullptr;
}
static bool IsDefense(const BuildingTemplate& a_template) {
  return a_template.m_targetingCategory == Enums::TARGETINGCATEGORY::DEFENSE ||
         a_template.m_targetingCategory == Enums::TARGETINGCATEGORY::AIRDEFENSE;
}
// Returns the entry for a building of that width in tiles. Wider buildings use the last entry.
template <class T>
static T ForWidth(const std::vector<T>& a_list, int32_t a_width) {
  const int64_t index = std::min<int64_t>(static_cast<int64_t>(a_list.size()), a_width) - 1;
  return index < 0 ? T() : a_list[static_cast<size_t>(index)];
}

void BuildingRenderBehavior::OnEnabled() {
  CreateVFXs();
  if (m_instance && m_instance->Data->StarBuilding()) ShowHealthbar();
}
void BuildingRenderBehavior::OnDisabled() {
  m_isGateOpen = false;  // disabling the object closes the gate and cancels CloseGateCR
  DestroyVFXs();
  if (m_healthDisplay) UIUtils::SetActive(m_healthDisplay, false);
}
void BuildingRenderBehavior::OnDestroyed() {
  PrepareForRemove();
  if (m_iconDisplay) m_iconDisplay->ReleaseObjectsToPool();
  ClearGroundTile();
  Forget();
}
// Breaks a reference cycle: the controller refers to the building, and the building to this view.
void BuildingRenderBehavior::Forget() {
  m_instance = nullptr;
  BuildingDataRenderController = nullptr;
}

void BuildingRenderBehavior::InitializeBuildingData(BuildingInstance& a_instance) {
  if (!ChatNode) return;
  m_tintCurve = nullptr;
  m_instance = &a_instance;
  m_template = a_instance.Template();
  a_instance.SetRenderBehavior(this);

  if (!m_infoParentNode) m_infoParentNode = SceneObject::New("InfoParentNode", &Owner());
  m_infoParentNode->SetPosition(ChatNode->Position());
  if (!m_tileCollider) {
    m_tileCollider = Owner().Add<RayBox>();
    m_tileCollider->SetCenter({0, -2, 0});
    m_tileCollider->SetSize({static_cast<float>(m_template->Dimension.X) * TownClientManager::c_tileSize, 5,
                             static_cast<float>(m_template->Dimension.Y) * TownClientManager::c_tileSize});
    m_tileCollider->SetEnabled(false);
  }
  AssignTile();
  m_meshAnim = m_meshRoot ? m_meshRoot->Get<ClipPlayer>() : nullptr;
  RefreshAppearance(true);
  a_instance.SetQuarterTurns(a_instance.Data->m_buildingRotation / 90);
  if (a_instance.Data->StarBuilding()) ShowHealthbar();
  BuildingDataRenderController = MakeRenderController(Owner(), a_instance, TintCurve());
  ShowOwner(Owner(), TargetableInstance::BattleSide::Defender);
}

// --- Ground tile ---

int32_t BuildingRenderBehavior::GroundTileTID() const {
  const EnvironmentInstance* environment = Environment();
  if (!environment || !environment->Template() || !m_template || !m_instance || m_instance->IsWall()) return 0;
  const int32_t width = m_template->Dimension.X;
  const BuildingData& data = *m_instance->Data;
  int32_t tid = 0;
  if (data.StarBuilding()) {
    tid = m_template->m_buildingIdentifier == BuildingTemplate::TOWN_HALL_IDENTIFIER
              ? environment->Template()->PlotBaseGooRefineryTID
              : environment->GetRandomPlotBaseDefTID(width);
  } else if (dynamic_cast<const BuildingDataDefenseTower*>(&data) ||
             dynamic_cast<const BuildingDataTowerSupport*>(&data)) {
    const auto* tower = As<TowerDataTemplate>(m_template.Get());
    tid = tower && tower->m_slotType != Enums::TowerSlotType::DEFENSE ? environment->GetRandomPlotBaseGuardTID(width)
                                                                      : environment->GetRandomPlotBaseDefTID(width);
  }
  return tid != 0 ? tid : environment->GetRandomPlotBaseFodderTID(width);
}

void BuildingRenderBehavior::AssignTile() {
  ClearGroundTile();
  m_groundTile = GameObjectPool::GetFromPool(GroundTileTID());
  if (!m_groundTile) return;
  m_groundTile->SetActive(m_tileIsVisible && !m_isBeingMoved);
  m_groundTile->SetParent(&Owner(), Keep::Local);
  m_groundTile->SetLocalPosition({});
  m_groundTile->SetTag(std::string(ClientConstants::TAG_BUILDING));
  m_groundTile->SetLayer(ClientConstants::LAYERMASK_BUILDING);
}
void BuildingRenderBehavior::ClearGroundTile() {
  ReleaseOrDestroy(m_groundTile);
}
void BuildingRenderBehavior::SetTileIsVisible(bool a_visible) {
  m_tileIsVisible = a_visible;
  UIUtils::SetActive(m_groundTile, a_visible);
}

// --- Intact and destroyed ---

void BuildingRenderBehavior::RefreshAppearance(bool a_bShowDestructionEffects) {
  if (!m_instance || !m_template) return;
  if (m_instance->IsDestroyed()) return ShowDestroyed(a_bShowDestructionEffects);
  if (Current::Game() && Current::Combat() && Current::Combat()->InCombat()) return;
  if (m_baseMesh) m_baseMesh->SetVisible(true);
  RemoveRubbleMesh();
  const TownMode mode = TownClientManager::HasInstance() ? TownClientManager::Instance()->TownMode() : TownMode::Home;
  const bool isOfFriends = mode == TownMode::Home || mode == TownMode::Friend || mode == TownMode::GuildMate;
  if (isOfFriends && !(InputManager::HasInstance() && InputManager::Instance()->InMoveMode)) ShowIdleUnit();
}

void BuildingRenderBehavior::ShowDestroyed(bool a_withEffects) {
  DestroyVFXs();
  if (m_rubble) return;
  RemoveStunnedFX();
  m_iconDisplay->ReleaseObjectsToPool();  // a destroyed building has no status effects
  if (const Ref<InWorld_Healthbar> bar = std::exchange(m_healthDisplay, nullptr)) bar->HideUI(false);
  DestroyLevel();
  if (m_baseMesh) m_baseMesh->SetVisible(false);
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->PlayAnim(QorvSimCamera::CamAnim::Shake);

  const TownClientManager* town = TownClientManager::Instance();
  if (m_customDestroyedSiteTID != 0) {
    m_rubble = GameObjectPool::GetFromPool(m_customDestroyedSiteTID);
    if (!m_rubble) return;
    m_rubble->SetActive(true);
  } else if (town) {
    m_rubble = CreateInstanceForBuildingSize(town->m_destroyedSiteTID);
  }
  if (m_rubble) {
    m_rubble->SetParent(&Owner(), Keep::World);
    m_rubble->SetLocalPosition({0, 0.1f, 0});
  }
  if (a_withEffects && m_template->m_buildingIdentifier != "PowderKeg") ShowDestructionEffect();
}
void BuildingRenderBehavior::RemoveRubbleMesh() {
  ReleaseOrDestroy(m_rubble);
}

void BuildingRenderBehavior::ShowDestructionEffect() {
  const GameLogicProcessManager* logic = Current::Game() ? Current::Game()->Logic.Get() : nullptr;
  const TownClientManager* town = TownClientManager::Instance();
  if (!town || (logic && logic->PerformingCatchUp())) return;
  SceneObject* effect = nullptr;
  if (IsDefense(*m_template)) {
    effect = CreateInstanceForBuildingSize(town->m_fodderBuildingHitEffectsTID);
    if (effect) PlayDeathSound(*effect);
  } else if (!dynamic_cast<BuildingDataTowerSupport*>(m_instance->Data.Get()) &&
             m_template->m_targetingCategory == Enums::TARGETINGCATEGORY::OBJECTIVE) {
    effect = GameObjectPool::GetFromPool(town->m_starBuildingHitEffectsTID);
  } else {
    effect = CreateInstanceForBuildingSize(town->m_fodderBuildingHitEffectsTID);
    if (effect) ChooseSound(*effect, "BLDG_WallFall");
  }
  if (!effect) return;
  effect->SetPosition(Owner().Position());
  effect->SetRotation(Quaternion::Identity);
  effect->SetActive(true);
  if (logic && logic->FrameRateMultiplier != 1) {
    const float speed = static_cast<float>(logic->FrameRateMultiplier);
    for (Animator* animator : effect->GetAllInChildren<Animator>()) animator->speed = speed;
    for (Particles* particles : effect->GetAllInChildren<Particles>()) particles->speed = speed;
  }
  effect->SetParent(&Owner(), Keep::World);
  auto* returning = effect->Get<AutoReturnToPool>();
  if (!returning) returning = effect->Add<AutoReturnToPool>();
  returning->SetReturnAfterTime(5);
}

// Walls and houses share their effects. The effect's own sound is for houses, so it is replaced for walls.
void BuildingRenderBehavior::ChooseSound(SceneObject& a_effect, const char* a_ofWalls) {
  const bool isWall = m_instance->IsWall();
  if (auto* own = a_effect.Get<PlaySoundOnEnable>()) own->SetEnabled(!isWall);
  if (isWall && AudioManager::HasInstance()) AudioManager::Instance()->Play(&a_effect, a_ofWalls);
}

void BuildingRenderBehavior::PlayDeathSound(SceneObject& a_effect) {
  AudioManager* audio = AudioManager::Instance();
  const auto* tower = As<TowerDataTemplate>(m_template.Get());
  if (tower && tower->m_DeathAudioSoundBankID > 0 && !tower->m_DeathAudioGroupName.empty()) {
    audio->Stop(&a_effect, "BLDG_TowerExplosions", 1);
    if (auto* own = a_effect.Get<PlaySoundOnEnable>()) own->SetEnabled(false);
    audio->Play(&a_effect, tower->m_DeathAudioGroupName, tower->m_DeathAudioSoundBankID);
  }
  const auto* sounds = m_stopSFXOnDeath.empty() ? nullptr : Owner().GetInChildren<AnimationEventSoundBehavior>();
  if (sounds) audio->Stop(&sounds->Owner(), m_stopSFXOnDeath, 1);
}

SceneObject* BuildingRenderBehavior::CreateInstanceForBuildingSize(const std::vector<int32_t>& a_prefabIDArray) {
  SceneObject* object =
      GameObjectPool::GetFromPool(ForWidth(a_prefabIDArray, m_template ? m_template->Dimension.X : 0));
  if (object) object->SetActive(true);
  return object;
}
SceneObject* BuildingRenderBehavior::CreateInstanceFromPrefabArray(const std::vector<Ref<SceneObject>>& a_prefabArray,
                                                                   int32_t a_minValue) {
  const Ref<SceneObject> found = ForWidth(a_prefabArray, a_minValue);
  return found ? SceneObject::Clone(*found) : nullptr;
}

// --- Health bar and level ---

void BuildingRenderBehavior::ShowHealthbar() {
  if (!m_healthDisplay && m_instance && m_template) {
    m_healthDisplay = UIManager::Get().OpenUI<InWorld_Healthbar>(GameSettings::Screens().HealthbarTID());
    if (m_healthDisplay) {
      m_healthDisplay->Owner().SetOrder(0);
      const bool isStar = m_instance->Data->StarBuilding();
      const HealthBarType type = isStar                                                 ? HealthBarType::StarBuilding
                                 : m_instance->Data->IsFodder() || m_instance->IsWall() ? HealthBarType::FodderBuilding
                                                                                        : HealthBarType::Tower;
      int32_t level = -1;
      Enums::RARITY rarity = Enums::RARITY::COMMON;
      if (IsDefense(*m_template)) {
        level = m_instance->Level();
        const auto* support = As<BuildingDataTowerSupport>(m_instance->Data.Get());
        const BuildingInstance* main = support ? support->FindTower() : nullptr;
        const auto* tower = As<TowerDataTemplate>(m_template.Get());
        if (!tower && main) tower = As<TowerDataTemplate>(main->Template());
        rarity = tower ? tower->m_rarity : Enums::RARITY::STARTER;
      }
      m_healthDisplay->ShowHealthBar(ChatNode.Get(), type, level, rarity);
    }
  }
  if (m_healthDisplay) ShowHealthBar(true);
}
void BuildingRenderBehavior::ShowHealthBar(bool a_show) {
  UIUtils::SetActive(m_healthDisplay, a_show);
  UIUtils::SetActive(m_levelDisplay, !a_show);
  // In the town editor, the same display marks an objective.
  if (!a_show && m_healthDisplay && m_instance && m_instance->Data->StarBuilding()) {
    m_healthDisplay->EnableContainerObject(false);
  }
}
void BuildingRenderBehavior::UpdateHealthBar(bool a_EaseIn, float a_shieldPercent) {
  if (!m_healthDisplay || !m_instance) return;
  const float fill = static_cast<float>(m_instance->HP) / static_cast<float>(std::max(m_instance->MaxHP(), 1));
  if (a_EaseIn) {
    m_healthDisplay->SetFill(fill, m_instance->HP);
  } else {
    m_healthDisplay->SetFillDirect(fill, m_instance->HP);
  }
  m_healthDisplay->SetShieldFill(m_isShielded ? std::max(a_shieldPercent, 0.0f) : 0);
}
void BuildingRenderBehavior::HideHealthbar() {
  if (!m_healthDisplay) return;
  m_healthDisplay->SetAnimIdle();
  if (m_instance && m_instance->Data->StarBuilding()) {
    m_healthDisplay->EnableContainerObject(false);  // the display still marks an objective
  } else {
    std::exchange(m_healthDisplay, nullptr)->HideUI(true);
  }
  UIUtils::SetActive(m_levelDisplay, false);
}
void BuildingRenderBehavior::ShowLevel(bool a_show) {
  if (!a_show) return UIUtils::SetActive(m_levelDisplay, false);
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas || !m_template || !IsDefense(*m_template)) return;
  if (!m_levelDisplay) {
    m_levelDisplay = canvas->LoadAndInstantiateTID<InWorld_Level>(GameSettings::Screens().BuildingLevelTID());
    if (!m_levelDisplay) return;
    if (SceneObject* below = Scenes::FindTag("InWorld")) m_levelDisplay->Owner().SetParent(below, Keep::Local);
  }
  const auto* tower = As<TowerDataTemplate>(m_template.Get());
  const bool isKnown = tower && m_infoParentNode && m_instance;
  if (isKnown) m_levelDisplay->Init(m_instance->Level(), tower->m_rarity, m_infoParentNode.Get());
  m_levelDisplay->Owner().SetActive(isKnown);
}
void BuildingRenderBehavior::AnimateAwayLevel() {
  if (m_levelDisplay && m_levelDisplay->Owner().Shown()) return m_levelDisplay->AnimateAwayAndDestroy();
  DestroyLevel();  // the animation does not run while the display is hidden
}
void BuildingRenderBehavior::DestroyLevel() {
  if (m_levelDisplay) Destroy(&m_levelDisplay->Owner());
  m_levelDisplay = nullptr;
}
void BuildingRenderBehavior::ShowObjectiveStar(bool a_show) {
  UIUtils::SetActive(m_healthDisplay, a_show);
}

// --- Unit on top of a tower ---

void BuildingRenderBehavior::ShowIdleUnit() {
  const auto* tower = As<TowerDataTemplate>(m_template.Get());
  const Ref<UnitTemplate> unit = tower && !m_idleUnit && UnitNode ? tower->GetIdleUnit() : nullptr;
  if (!unit) return;
  m_idleUnit = CreateCitizenObject(*unit, UnitNode.Get(), true, true, true);
  if (m_idleUnit) Start(PlayIdleCR(m_idleUnit));
}
Routine BuildingRenderBehavior::PlayIdleCR(Ref<UnitOffsetSettings> a_unit) {
  const Ref<Animator> animator = a_unit->Owner().GetInChildren<Animator>();
  while (animator && !animator->Running()) co_await NextFrame();
  if (animator) animator->Play("TownTowerIdle");
}
void BuildingRenderBehavior::RemoveIdleUnit() {
  if (m_idleUnit) Destroy(&m_idleUnit->Owner());
  m_idleUnit = nullptr;
}

// --- Attached effects ---

void BuildingRenderBehavior::CreateVFXs() {
  for (const Ref<VFXInstanceInfo>& info : m_vfxInstanceInfos) {
    if (!info || info->VFXTID() == 0 || info->AnchorName().empty()) continue;
    SceneObject* anchor = TreePath::FindNamed(Owner(), info->AnchorName());
    auto* effect = anchor ? AssetCacher::Get().InstantiateComponent<UI3DFXHelper>(info->VFXTID()) : nullptr;
    if (!effect) continue;
    UIUtils::ResetTransform(&effect->Owner());
    effect->Owner().SetParent(anchor, Keep::Local);
    m_instancedVFXs.push_back(effect);
  }
}
void BuildingRenderBehavior::DestroyVFXs() {
  for (const Ref<UI3DFXHelper>& effect : std::exchange(m_instancedVFXs, {})) {
    if (effect) Destroy(&effect->Owner());
  }
}
void BuildingRenderBehavior::SetupFXForUIRendering() {
  for (const Ref<UI3DFXHelper>& effect : m_instancedVFXs) {
    if (effect) effect->SetSortingLayer(std::string(ClientConstants::SORTINGLAYER_UI_FX));
  }
}

// --- Rotation, gate and celebration ---

void BuildingRenderBehavior::SetBuildingRotation(float a_degrees) {
  Owner().SetAngles({0, a_degrees, 0});
  if (!m_instance) return;
  const SceneObject& mesh = m_baseMesh ? m_baseMesh->Owner() : Owner();
  // Avoid rounding errors: an angle of 89.99999 must be stored as 90.
  const float angle = mesh.Rotation().ToEuler().y;
  const float nearest = std::round(angle);
  m_instance->Data->m_buildingRotation = static_cast<int32_t>(std::abs(angle - nearest) < 0.01f ? nearest : angle);
}
void BuildingRenderBehavior::SetBuildingRotationFromIndex(int32_t a_rotIndex) {
  SetBuildingRotation(static_cast<float>(a_rotIndex) * ROTATION_INCREMENT);
}

void BuildingRenderBehavior::AnimateGate() {
  if (!m_baseMesh || !Owner().Shown()) return;
  if (m_isGateOpen) {
    m_closeGateRoutine.Stop();
  } else {
    m_isGateOpen = true;
    m_baseMesh->SetGateOpenState(true);
  }
  m_closeGateRoutine = Start(CloseGateCR());
}
Routine BuildingRenderBehavior::CloseGateCR() {
  co_await Seconds(2);
  if (!m_baseMesh) co_return;
  m_isGateOpen = false;
  m_baseMesh->SetGateOpenState(false);
}

void BuildingRenderBehavior::CelebrateTownLevelUp() {
  if (!m_baseMesh) return;
  if (auto* sounds = m_baseMesh->Owner().GetInChildren<AnimationEventSoundBehavior>()) {
    sounds->SetMuteSounds(true);
    Start(UnmuteCR(sounds));
  }
  m_baseMesh->Celebrate();
}
Routine BuildingRenderBehavior::UnmuteCR(Ref<AnimationEventSoundBehavior> a_sounds) {
  co_await EndOfFrame();
  co_await EndOfFrame();
  if (a_sounds) a_sounds->SetMuteSounds(false);
}

// --- Removal ---

void BuildingRenderBehavior::PrepareForRemove() {
  if (const Ref<InWorld_Healthbar> bar = std::exchange(m_healthDisplay, nullptr)) bar->HideUI(true);
  DestroyLevel();
  Destroy(m_dustFX);
  m_dustFX = nullptr;
}
void BuildingRenderBehavior::DestroyBuilding() {
  TownClientManager::UnsubscribeAllMoveHandlers();
  const bool isGhost = m_instance && m_instance->Data->m_isGhostWall;
  Forget();
  // Do not return ghost walls to the pool: a real wall would reuse their appearance.
  if (isGhost) return Destroy(&Owner());
  Ref<SceneObject> object = &Owner();
  ReleaseOrDestroy(object);
}

// --- Position ---

void BuildingRenderBehavior::AttachToTown() {
  Owner().SetParent(TownClientManager::BuildingContainer.Get(), Keep::World);
}
void BuildingRenderBehavior::CopyPlacementFrom(const BuildingView& a_other) {
  const SceneObject* other = a_other.Object();
  if (!other) return;
  Owner().SetPosition(other->Position());
  Owner().SetRotation(other->Rotation());
  m_parentPos = a_other.ParentPos();
}
void BuildingRenderBehavior::SetPosition(Vector3 a_position) {
  Owner().SetPosition(a_position);
}
void BuildingRenderBehavior::CreateBiggerCollider(Vector3 a_center, Vector3 a_size) {
  if (!m_biggerCollider) {
    m_biggerCollider = SceneObject::New("BiggerColldier", &Owner());
    m_biggerCollider->SetTag(std::string(ClientConstants::TAG_BUILDING));
    m_biggerCollider->SetLayer(ClientConstants::LAYERMASK_BUILDING);
    auto* box = m_biggerCollider->Add<RayBox>();
    box->SetCenter(a_center);
    box->SetSize(a_size);
  }
  m_biggerCollider->SetActive(true);
}
void BuildingRenderBehavior::HideBiggerCollider() {
  UIUtils::SetActive(m_biggerCollider, false);
}

}  // namespace qorv
