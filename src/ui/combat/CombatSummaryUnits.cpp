// Part of CombatSummaryUI: the models of the units that fought.
#include <algorithm>

#include "client/combat/CreateCitizenObject.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/combat/UnitOffsetSettings.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Layers.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/CombatSummaryUI.h"

namespace qorv {

QORV_DESCRIBE(CombatSummaryUnitsAnimationHelper) {
  QORV_FIELDS(m_parentCombatSummary);
  QORV_METHODS(Animator_TriggerRadiationIcons, Animator_TriggerGooFog, Animator_ApplyGooTintToUnits);
}

void CombatSummaryUnitsAnimationHelper::Animator_TriggerRadiationIcons() {
  if (m_parentCombatSummary) m_parentCombatSummary->Animator_TriggerRadiationIcons();
}
void CombatSummaryUnitsAnimationHelper::Animator_TriggerGooFog() {
  if (m_parentCombatSummary) m_parentCombatSummary->Animator_TriggerGooFog();
}
void CombatSummaryUnitsAnimationHelper::Animator_ApplyGooTintToUnits() {
  if (m_parentCombatSummary) m_parentCombatSummary->Animation_ApplyGooTintToUnits();
}

void CombatSummaryUI::SetAttackingUnitModels(const TownArmyList& a_army) {
  m_isQuest ? SetQuestModels(a_army) : SetArmyModels(a_army);
}

UnitOffsetSettings* CombatSummaryUI::MakeModel(const UnitTemplate& a_unit, SceneObject* a_parent) {
  return CreateCitizenObject(a_unit, a_parent, true, true, true);
}

void CombatSummaryUI::SetQuestModels(const TownArmyList& a_army) {
  constexpr int32_t c_withCompanion = 19;  // this unit has a companion, which is displayed beside it
  const int32_t id = a_army.NumSeats() > 0 ? a_army.GetOccupant(0) : 0;
  const Ref<UnitTemplate> unit = id >= 1 ? UnitManager::Get().FindUnit(id) : nullptr;
  if (!unit) return;
  const auto show = [&](const UnitTemplate& a_unit, SceneObject* a_point) {
    if (a_point) AttachUnitToPoint(ShownUnit(id, MakeModel(a_unit, a_point)), a_point, true);
  };
  show(*unit, m_unitAttachPointQuest.Get());
  if (const Ref<UnitTemplate> second = unit->UnitTemplateID == c_withCompanion ? unit->GetSecondaryUnit() : nullptr) {
    show(*second, m_secondaryUnitAttachPointQuest.Get());
  }
}

void CombatSummaryUI::SetArmyModels(const TownArmyList& a_army) {
  const int32_t seats = a_army.NumSeats();
  const auto occupant = [&](int32_t a_seat) { return a_seat >= 0 && a_seat < seats ? a_army.GetOccupant(a_seat) : -1; };
  const int32_t shift = occupant(2) < 1 ? 1 : 0;  // one or two units are placed in the middle
  const UnitManager& units = UnitManager::Get();
  std::vector<ShownUnit> shown;
  std::vector<int32_t> sizes;
  for (int32_t i = 0; i < static_cast<int32_t>(m_unitPlatforms.size()); ++i) {
    const int32_t id = i < seats ? occupant(i - shift) : 0;
    const Ref<UnitTemplate> unit = id >= 1 ? units.FindUnit(id) : nullptr;
    const bool isShown = unit && shown.size() < m_attachPointInfos.size();
    const Ref<UnitOffsetSettings> model = isShown ? MakeModel(*unit, nullptr) : nullptr;
    if (!model) UIUtils::SetActive(m_unitPlatforms[static_cast<size_t>(i)], false);
    if (!isShown) continue;
    shown.emplace_back(id, model);
    sizes.push_back(model ? model->m_recapSizeIndex : 0);
  }

  // Places large units where they do not hide others. All comparisons use the original order of the sizes.
  std::vector<Ref<UnitAttachPointInfo>> points = m_attachPointInfos;
  if (sizes.size() == 4 && points.size() >= 4) {
    const auto exchange = [&](size_t a, size_t b) { std::swap(points[a], points[b]); };
    if (sizes[0] > sizes[1]) {
      exchange(0, 1);
      if (sizes[3] > sizes[2]) exchange(2, 3);
    } else if (sizes[0] > sizes[2]) {
      exchange(0, 2);
      if (sizes[3] > sizes[1]) exchange(1, 3);
    } else if (sizes[3] > sizes[2]) {
      exchange(2, 3);
    } else if (sizes[3] > sizes[1]) {
      exchange(1, 3);
    }
  }
  for (size_t i = 0; i < shown.size(); ++i) {
    shown[i].point = points[i];
    SceneObject* point = points[i] ? points[i]->AttachPoint() : nullptr;
    if (shown[i].model && point) shown[i].model->Owner().SetParent(point, Keep::Local);
    AttachUnitToPoint(std::move(shown[i]), point, false);
  }
}

void CombatSummaryUI::AttachUnitToPoint(ShownUnit a_unit, SceneObject* a_point, bool a_isQuest) {
  if (!a_unit.model || !a_point) return;
  UnitOffsetSettings& model = *a_unit.model;
  SceneObject& object = model.Owner();
  model.CreateVFXs();
  const auto noteLayers = [&](auto& a_self, SceneObject& a_part) -> void {
    a_unit.layers.emplace_back(&a_part, a_part.Layer());
    for (int i = 0; i < a_part.ChildCount(); ++i) a_self(a_self, *a_part.Child(i));
  };
  noteLayers(noteLayers, object);
  GameObject_Extension::SetLayerRecursive(&object, Layers::Find("UI"));
  a_point->SetActive(true);
  object.SetLocalRotation(Quaternion::Identity);
  object.SetLocalPosition(a_isQuest ? model.m_questOffset : model.m_recapOffset);
  if (a_isQuest) object.SetLocalAngles(model.m_questRotationOffset);
  a_point->SetLocalScale(a_isQuest ? model.m_questScale : model.m_recapScale);
  model.SetupFXForUIRendering();
  if (Drawn* shadow = model.ShadowRenderer()) {
    a_unit.shadowPosition = shadow->Owner().LocalPosition();
    a_unit.shadowLayer = shadow->SortingLayer();
    shadow->Owner().SetLocalPosition(a_unit.shadowPosition + model.m_recapShadowOffset);
    shadow->SetSortingLayer("UI_FX");
  }
  if (Animator* animator = model.ObjectAnimator()) Start(PlayIdleCR(animator));
  m_attachedUnits.push_back(std::move(a_unit));
}

// Restores the models before returning them to their pool, because the next fight uses them.
void CombatSummaryUI::ReturnUnits() {
  const std::vector<ShownUnit> units = std::exchange(m_attachedUnits, {});
  for (const ShownUnit& unit : units) {
    if (!unit.model) continue;
    for (const auto& [part, layer] : unit.layers) {
      if (part) part->SetLayer(layer);
    }
    if (Drawn* shadow = unit.model->ShadowRenderer()) {
      shadow->Owner().SetLocalPosition(unit.shadowPosition);
      shadow->SetSortingLayer(unit.shadowLayer);
    }
    GameObjectPool::ReleaseToPool(unit.model.Get());
  }
}

Routine CombatSummaryUI::PlayIdleCR(Ref<Animator> a_animator) {
  co_await While([&] { return a_animator && !a_animator->Ready(); });
  UIUtils::Play(a_animator, "InspectIdle");
}

Routine CombatSummaryUI::CelebrateCR(bool a_isRankUp) {
  co_await Seconds(a_isRankUp ? m_waitTimeToCelebrateRankUp : m_waitTimeToCelebrate);
  for (size_t i = 0; i < m_attachedUnits.size(); ++i) {
    const Ref<UnitOffsetSettings> model = m_attachedUnits[i].model;
    if (model) UIUtils::SetTrigger(model->ObjectAnimator(), "Celebrate");
    co_await Seconds(m_waitTimeBetweenCelebrates);
  }
}

void CombatSummaryUI::Animator_AnimateUnits() {
  for (const ShownUnit& unit : m_attachedUnits) {
    Animator* animator = unit.model ? unit.model->ObjectAnimator() : nullptr;
    if (animator) Start(PlayIdleCR(animator));
  }
}

void CombatSummaryUI::HideUnitAttachPoints() {
  for (const Ref<UnitAttachPointInfo>& info : m_attachPointInfos) {
    if (info) UIUtils::SetActive(info->AttachPoint(), false);
  }
  UIUtils::SetActive(m_unitAttachPointQuest, false);
  UIUtils::SetActive(m_secondaryUnitAttachPointQuest, false);
}

// --- Exhausted units ---

std::vector<const CombatSummaryUI::ShownUnit*> CombatSummaryUI::RadiatedUnits() const {
  const PlayerInstance* player = Current::Player();
  const PlayerExhaustionData* exhaustion = player && player->Data ? player->Data->PlayerExhaustionData.Get() : nullptr;
  std::vector<const ShownUnit*> radiated;
  if (!m_isRadiated || !exhaustion) return radiated;
  for (const ShownUnit& unit : m_attachedUnits) {
    if (!exhaustion->GetAllCurrentExhaustionForInstance(unit.id).empty()) radiated.push_back(&unit);
  }
  return radiated;
}

void CombatSummaryUI::Animator_TriggerRadiationIcons() {
  for (const ShownUnit* unit : RadiatedUnits()) {
    if (unit->point) UIUtils::SetActive(unit->point->RadiationIconFX(), true);
  }
}
void CombatSummaryUI::Animator_TriggerGooFog() {
  for (const ShownUnit* unit : RadiatedUnits()) {
    if (unit->point) UIUtils::SetActive(unit->point->RadiationFogFX(), true);
  }
}
void CombatSummaryUI::Animation_ApplyGooTintToUnits() {
  for (const ShownUnit* unit : RadiatedUnits()) {
    if (!unit->model || !unit->model->Owner().Shown()) continue;
    unit->model->Owner().GetOrAdd<TintCurveBehaviour>()->SetActiveCurve("Goo", -1);
  }
  GooApplied.Raise();
}

}  // namespace qorv
