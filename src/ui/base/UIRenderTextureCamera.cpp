#include "ui/base/UIRenderTextureCamera.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/buildings/BuildingClientMeshData.h"
#include "client/combat/CreateCitizenObject.h"
#include "client/combat/UnitOffsetSettings.h"
#include "engine/animation/Animator.h"
#include "engine/view/Camera.h"
#include "engine/view/Texture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/DMOfferSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/UITokenModel.h"

namespace qorv {

LogSubSystem& UIRenderTextureCamera::SubSys = LogSubSystem::Create("UIRenderTextureCamera", LogLevel::All);

QORV_DESCRIBE(UIRenderTextureCamera) {
  QORV_FIELDS(m_square, m_wide, m_prefabAttachPoint, m_prefabSecondaryAttachPoint, m_combatPrefabAttachPoints,
              m_questPrefabAttachPoints, m_DidiTID, m_didiAttachPoint, m_artifactAttachPoint);
}

namespace {

const NameHash c_celebrate = "Celebrate";

Animator* AnimatorIn(const Ref<SceneObject>& a_object) {
  return a_object ? a_object->GetInChildren<Animator>() : nullptr;
}

SceneObject* FirstChild(const Ref<SceneObject>& a_point) {
  return a_point && a_point->ChildCount() > 0 ? a_point->Child(0) : nullptr;
}

// Null if the model is not a building.
Animator* BuildingAnimatorAt(const Ref<SceneObject>& a_point) {
  const SceneObject* model = FirstChild(a_point);
  BuildingClientMeshData* mesh = model ? model->GetInChildren<BuildingClientMeshData>(true) : nullptr;
  return mesh ? mesh->Animator() : nullptr;
}

void SetActive(const std::vector<Ref<SceneObject>>& a_points, bool a_active) {
  for (const Ref<SceneObject>& point : a_points) UIUtils::SetActive(point, a_active);
}

bool IsPlaying(const Ref<Animator>& a_animator) {
  return a_animator->Running();
}

void PlayIdle(const Ref<Animator>& a_animator, const char* a_state) {
  UIUtils::Play(a_animator, a_state);
  UIUtils::SetBool(a_animator, "Inspection", true);
}

}  // namespace

UIRenderTextureCamera::UIRenderTextureCamera() = default;
UIRenderTextureCamera::~UIRenderTextureCamera() = default;

void UIRenderTextureCamera::OnCreated() {
  MonoSingleton::OnCreated();
  m_camera = Get<Camera>();
  SwitchOn(false);
}

void UIRenderTextureCamera::SwitchOn(bool a_isOn) {
  UIUtils::SetEnabled(m_camera, a_isOn);
}

void UIRenderTextureCamera::CleanUp() {
  Clear();
  ShowPersistentView();
}

void UIRenderTextureCamera::SetPersistentView(std::function<void()> a_setUp) {
  const bool isNew = a_setUp && !m_persistentView;  // true if the screen has just opened above all others
  m_persistentView = std::move(a_setUp);
  if (isNew || !m_isTaken) CleanUp();
}
void UIRenderTextureCamera::ShowPersistentView() {
  if (const std::function<void()> setUp = m_persistentView) setUp();
  m_isTaken = false;
}

void UIRenderTextureCamera::Clear() {
  SwitchOn(false);
  for (const Ref<SceneObject>& point :
       {m_prefabAttachPoint, m_prefabSecondaryAttachPoint, m_didiAttachPoint, m_artifactAttachPoint}) {
    UIUtils::SetActive(point, false);
  }
  SetActive(m_combatPrefabAttachPoints, false);
  SetActive(m_questPrefabAttachPoints, false);
  for (const Ref<SceneObject>& unit : m_units) DestroyNow(unit);
  m_units.clear();
}

// --- Units and buildings ---

void UIRenderTextureCamera::Add(SceneObject& a_model, SceneObject& a_point, const Offsets& a_offsets) {
  m_units.push_back(&a_model);
  a_point.SetActive(true);
  GameObject_Extension::SetLayerRecursive(&a_model, Owner().Layer());
  const auto* settings = a_model.Get<UnitOffsetSettings>();
  if (!settings) return;
  const auto place = [&](Vector3 a_position, Vector3 a_rotation, Vector3 a_scale) {
    a_model.SetLocalPosition(a_model.LocalPosition() + a_position);
    a_model.SetLocalRotation(a_model.LocalRotation() * Quaternion::FromEuler(a_rotation));
    a_model.SetLocalScale(a_scale);
  };
  if (a_offsets.isSafe) {
    place(settings->m_newUnitOffset, settings->m_newUnitRotationOffset, settings->m_newUnitScale);
  } else if (a_offsets.isOffer) {
    place(settings->m_dmOfferOffset, settings->m_dmOfferRotationOffset, settings->m_dmOfferScale);
  } else {
    place(settings->m_inspectionUnitPositionOffset, settings->m_inspectionUnitRotationOffset,
          settings->m_inspectionUnitScale);
  }
}

void UIRenderTextureCamera::LoadUnitAtPoint(const UnitTemplate* a_template, const Ref<SceneObject>& a_point,
                                            bool a_forceTownPrefab, const Offsets& a_offsets) {
  if (!a_point) return;
  DestroyNow(FirstChild(a_point));
  if (!a_template) return;
  const UnitOffsetSettings* model = CreateCitizenObject(*a_template, a_point.Get(), a_forceTownPrefab, true, false);
  if (!model) return;
  Add(model->Owner(), *a_point, a_offsets);
  Start(InspectionIdleCR(AnimatorIn(&model->Owner()), false));
}

void UIRenderTextureCamera::LoadUnitAtPoint(const BuildingTemplate* a_template, const Ref<SceneObject>& a_point,
                                            const Offsets& a_offsets) {
  if (!a_point) return;
  DestroyNow(FirstChild(a_point));
  const Ref<BuildingAppearanceTemplate> look =
      a_template ? BuildingManager::Get().GetAppearanceTemplate(a_template->DefaultAppearanceID) : nullptr;
  const InterfaceRef<BuildingView> view = look ? look->Instantiate() : nullptr;
  SceneObject* model = view ? view->Object() : nullptr;
  if (!model) return;
  model->SetParent(a_point.Get(), Keep::Local);
  model->SetActive(true);
  Add(*model, *a_point, a_offsets);
  if (auto* mesh = model->GetInChildren<BuildingClientMeshData>(true)) Start(BuildingIdleCR(mesh));
}

void UIRenderTextureCamera::BeginView(const Ref<CameraPicture>& a_target) {
  Clear();
  m_isTaken = true;
  if (m_camera) m_camera->SetTarget(a_target);
}

bool UIRenderTextureCamera::SetupUnitView(const UnitTemplate* a_citTemplate, bool a_forceTownPrefab,
                                          bool a_useSafeOffset, bool a_useDMOffset) {
  BeginView(m_square);
  const Offsets offsets{a_useSafeOffset, a_useDMOffset};
  if (a_citTemplate) {
    LoadUnitAtPoint(a_citTemplate, m_prefabAttachPoint, a_forceTownPrefab, offsets);
    UIUtils::SetActive(m_prefabAttachPoint, true);
    if (a_citTemplate->m_secondaryUnitID != 0) {
      LoadUnitAtPoint(a_citTemplate->GetSecondaryUnit().Get(), m_prefabSecondaryAttachPoint, a_forceTownPrefab,
                      offsets);
      UIUtils::SetActive(m_prefabSecondaryAttachPoint, true);
    }
  }
  SwitchOn(true);
  return m_prefabAttachPoint && m_prefabAttachPoint->Active();
}

// For the secondary unit of a tower, the flags select something else: a_useSafeOffset its town model, a_useDMOffset its
// offset for new units.
bool UIRenderTextureCamera::SetupUnitView(const BuildingTemplate* a_buildingTemplate, bool a_useSafeOffset,
                                          bool a_useDMOffset) {
  BeginView(m_square);
  if (a_buildingTemplate) {
    LoadUnitAtPoint(a_buildingTemplate, m_prefabAttachPoint, {a_useSafeOffset, a_useDMOffset});
    UIUtils::SetActive(m_prefabAttachPoint, true);
  }
  if (const auto* tower = dynamic_cast<const TowerDataTemplate*>(a_buildingTemplate)) {
    const Ref<UnitTemplate> unit = tower->GetSecondaryUnit();
    const Ref<BuildingTemplate> building = unit ? nullptr : tower->GetSecondaryBuilding();
    if (unit) {
      LoadUnitAtPoint(unit.Get(), m_prefabSecondaryAttachPoint, a_useSafeOffset, {a_useDMOffset, false});
    } else if (building) {
      LoadUnitAtPoint(building.Get(), m_prefabSecondaryAttachPoint, {a_useSafeOffset, a_useDMOffset});
    }
    UIUtils::SetActive(m_prefabSecondaryAttachPoint, unit || building);
  }
  SwitchOn(true);
  return m_prefabAttachPoint && m_prefabAttachPoint->Active();
}

void UIRenderTextureCamera::SetupTeamView(const std::vector<const UnitTemplate*>& a_citTemplate, bool a_isQuest,
                                          bool a_useSafeOffset, bool a_useDMOffset) {
  BeginView(m_wide);
  const auto& points = a_isQuest ? m_questPrefabAttachPoints : m_combatPrefabAttachPoints;
  for (size_t i = 0; i < std::min(points.size(), a_citTemplate.size()); ++i) {
    LoadUnitAtPoint(a_citTemplate[i], points[i], a_useSafeOffset, {a_useDMOffset, false});
  }
  SwitchOn(true);
}

// --- Artifact and mascot ---

void UIRenderTextureCamera::ShowArtifact(bool a_show, bool a_isDMOffer, Enums::RARITY a_rarity,
                                         DMBoosterTemplate::BoosterType a_type) {
  BeginView(m_square);
  if (m_artifactAttachPoint) {
    if (!m_artifactModel) m_artifactModel = MakeArtifactModel();
    if (m_artifactModel) {
      UITokenModel& model = *m_artifactModel;
      model.Init(a_rarity, a_type);
      model.Owner().SetLocalPosition(a_isDMOffer ? model.m_dmOfferOffset : model.m_inspectionUnitPositionOffset);
      model.Owner().SetLocalAngles(a_isDMOffer ? model.m_dmOfferRotationOffset : model.m_inspectionUnitRotationOffset);
      model.Owner().SetLocalScale(a_isDMOffer ? model.m_dmOfferScale : model.m_inspectionUnitScale);
      m_artifactAttachPoint->SetActive(a_show);
    }
  }
  SwitchOn(a_show);
}

UITokenModel* UIRenderTextureCamera::MakeArtifactModel() {
  const GameDataContainer* data = GameDataContainer::Instance();
  const Ref<DMOfferSettings> offers = data ? As<DMOfferSettings>(data->DMOfferSettings()) : nullptr;
  return offers ? AssetCacher::Get().InstantiateComponent<UITokenModel>(offers->ArtifactModelTID(),
                                                                        m_artifactAttachPoint.Get())
                : nullptr;
}

bool UIRenderTextureCamera::LoadDidi() {
  if (m_didiAnimator) return true;
  m_didiObject = AssetCacher::Get().InstantiateSceneObject(m_DidiTID, m_didiAttachPoint.Get());
  if (!m_didiObject) return false;
  m_didiAnimator = m_didiObject->GetInChildren<Animator>(true);
  return true;
}

void UIRenderTextureCamera::ShowDidi(bool a_show, float a_secsDelay, bool a_isStore, bool a_isDMOffer) {
  BeginView(m_square);
  if (m_didiAttachPoint) {
    if (!LoadDidi()) return;
    if (const auto* settings = m_didiObject->Get<UnitOffsetSettings>()) {
      m_didiObject->SetLocalPosition(a_isDMOffer ? settings->m_dmOfferOffset
                                                 : settings->m_inspectionUnitPositionOffset);
      m_didiObject->SetLocalAngles(a_isDMOffer ? settings->m_dmOfferRotationOffset
                                               : settings->m_inspectionUnitRotationOffset);
      m_didiObject->SetLocalScale(a_isDMOffer ? settings->m_dmOfferScale : settings->m_inspectionUnitScale);
    }
    m_delayedHide.Stop();
    if (!a_show && a_secsDelay > 0) {
      m_delayedHide = Start(HideDidiCR(a_secsDelay));
    } else {
      m_didiAttachPoint->SetActive(a_show);
      m_didiLoaded = true;
      if (a_show) Start(InspectionIdleCR(m_didiAnimator, a_isStore));
    }
  }
  SwitchOn(a_show);
  if (!a_show) ShowPersistentView();
}

Routine UIRenderTextureCamera::HideDidiCR(float a_secsDelay) {
  co_await Seconds(a_secsDelay);
  UIUtils::SetActive(m_didiAttachPoint, false);
}

void UIRenderTextureCamera::TriggerDidiCelebrate() {
  Start(CelebrateCR());
}
Routine UIRenderTextureCamera::CelebrateCR() {
  co_await Seconds(0.25f);
  UIUtils::SetTrigger(m_didiAnimator, c_celebrate);
}

// --- Animations ---

Routine UIRenderTextureCamera::InspectionIdleCR(Ref<Animator> a_animator, bool a_isStore) {
  if (!a_animator) co_return;
  co_await While([&] { return a_animator && !IsPlaying(a_animator); });
  if (!a_animator) co_return;
  if (a_isStore) {
    UIUtils::SetTrigger(a_animator, "Store");
  } else {
    UIUtils::ResetTrigger(a_animator, "Store");
  }
  PlayIdle(a_animator, a_isStore ? "Store_Idle" : "InspectIdle");
}

Routine UIRenderTextureCamera::BuildingIdleCR(Ref<BuildingClientMeshData> a_mesh) {
  co_await NextFrame();  // BuildingClientMeshData finds its animator in its first frame
  const Ref<Animator> animator = a_mesh ? a_mesh->Animator() : nullptr;
  if (!animator) co_return;
  co_await While([&] { return animator && !IsPlaying(animator); });
  if (animator) PlayIdle(animator, "InspectionIdle");
}

template <class Set>
void UIRenderTextureCamera::ForAnimators(bool a_isBuilding, Set a_set) {
  a_set(a_isBuilding ? BuildingAnimatorAt(m_prefabAttachPoint) : AnimatorIn(m_prefabAttachPoint));
  if (!m_prefabSecondaryAttachPoint || !m_prefabSecondaryAttachPoint->Active()) return;
  Animator* building = BuildingAnimatorAt(m_prefabSecondaryAttachPoint);
  a_set(building ? building : AnimatorIn(m_prefabSecondaryAttachPoint));
}

void UIRenderTextureCamera::TriggerUnitAnimation(const std::string& a_trigger, bool a_isBuilding) {
  ForAnimators(a_isBuilding, [&](Animator* a_animator) { UIUtils::SetTrigger(a_animator, a_trigger); });
}
void UIRenderTextureCamera::TriggerUnitAnimation(const std::string& a_trigger, bool a_isBuilding, float a_secsDelay) {
  Start(TriggerUnitAnimationAfterDelay(a_trigger, a_isBuilding, a_secsDelay));
}
Routine UIRenderTextureCamera::TriggerUnitAnimationAfterDelay(std::string a_trigger, bool a_isBuilding,
                                                              float a_secsDelay) {
  if (a_secsDelay > 0) co_await Seconds(a_secsDelay);
  TriggerUnitAnimation(a_trigger, a_isBuilding);
}
void UIRenderTextureCamera::SetBool(const std::string& a_boolName, bool a_bool, bool a_isBuilding) {
  ForAnimators(a_isBuilding, [&](Animator* a_animator) { UIUtils::SetBool(a_animator, a_boolName, a_bool); });
}

}  // namespace qorv
