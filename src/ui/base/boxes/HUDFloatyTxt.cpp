#include "ui/base/boxes/HUDFloatyTxt.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/scene/Control_Extensions.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/layout/CanvasOffset.h"

namespace qorv {

std::vector<Ref<HUDFloatyTxt>> HUDFloatyTxt::sm_floatTextList;

QORV_DESCRIBE_ENUM(HUDFloatyTxt::MsgType) {
  QORV_MEMBERS(
      HUDFloatyTxt::MsgType, DONT_LIMIT, GENERIC_LIMITER, ONLY_ONE_CONSTRUCTION_AT_A_TIME, INVALID_BUILDING_LOCATION,
      NO_MORE_UPGRADES_FOR_BUILDING, EXPLAIN_EMPTY_WORKER_SLOT, INSUFFICIENT_RESOURCES, IDENTIFY_RESOURCE_SALVAGE,
      IDENTIFY_RESOURCE_FOOD, IDENTIFY_RESOURCE_ENERGY, IDENTIFY_TOWN_INFO, GOT_RESOURCE, NOT_ENOUGH_STORAGE_ROOM,
      INSUFFICIENT_RMT_FUNDS, NO_MORE_CHARGES1_ALLOWED, NO_MORE_CHARGES2_ALLOWED, CITIZEN_ALREADY_WORKS_HERE,
      IDENTIFY_SKILL_MECHANICAL, IDENTIFY_SKILL_NATURE, IDENTIFY_SKILL_SCIENCE, IDENTIFY_SKILL_SOCIAL,
      IDENTIFY_SKILL_USED, IDENFITY_CITIZEN_FOOD_ICON, IDENTIFY_CITIZEN_HEALTH_ICON, EXPLAIN_LOCKED_WORKER_SLOT,
      EXPLAIN_CITIZEN_LEVEL_TOO_LOW, IDENTIFY_VALUE_DPS, IDENTIFY_VALUE_SIZE, IDENTIFY_VALUE_SPEED,
      IDENTIFY_NO_ASSIGNED_JOB, IDENTIFY_CITIZEN_WEAPONSLOT_USE, NOT_ENOUGH_BEDS, IDENTIFY_BUILDING_THOUGHT_NOPOWER,
      IDENTIFY_BUILDING_THOUGHT_NOROAD, IDENTIFY_BUILDING_THOUGHT_NOWORKERS, IDENTIFY_BUILDING_HEALTH,
      IDENTIFY_BUILDING_CONSUMPTION, IDENTIFY_BUILDING_STORAGE, IDENTIFY_BUILDING_ENERGY_GENERATION,
      IDENTIFY_TOWN_LEVEL_TOO_LOW, COMBAT_SATELLITE_OUT_OF_AMMO, COMBAT_SATELLITE_BUILDING_DESTROYED,
      COMBAT_SATELLITE_DISABLED_COMBAT_OVER, COMBAT_INVALID_UNIT_PLACEMENT, COMBAT_UNIT_LOCKED,
      COMBAT_ABILITY_NEEDS_UNIT, COMBAT_ABILITY_ON_COOLDOWN, IDENFITY_ICON_BOOKS_NEEDED, IDENFITY_ICON_BOOKS_OWNED,
      IDENTIFY_ICON_RESOURCE_METAL, IDENTIFY_ICON_RESOURCE_FOOD, IDENTIFY_ICON_RESOURCE_GOO,
      IDENTIFY_ICON_RESOURCE_COINS, IDENTIFY_ICON_RESOURCE_BOOKS, HOWTO_UNLOCK_WORLD_MAP, STATUSEFFECT_BASE_NUMBER);
}

QORV_DESCRIBE(HUDFloatyTxt) {
  QORV_FIELDS(m_viewTransform, m_animator, m_textField);
  type.Method("Animator_OnAnimationComplete", &Self::Animator_OnAnimationComplete).With(New<AwaitedCall>());
}

HUDFloatyTxt::HUDFloatyTxt() = default;
HUDFloatyTxt::~HUDFloatyTxt() = default;

// --- Creating messages ---

HUDFloatyTxt* HUDFloatyTxt::GetNewFloatyText() {
  auto* floaty = GameObjectPool::GetFromPool<HUDFloatyTxt>(GameSettings::Screens().FloatyTxtTID());
  if (floaty) floaty->Appear();
  return floaty;
}

void HUDFloatyTxt::Appear() {
  SetTheParentData(Scenes::FindTag(MainUICanvas::c_tag));
  Owner().SetActive(true);
}

void HUDFloatyTxt::Place(const SceneObject* a_follow, Vector2 a_offset) {
  if (a_follow) {
    SetAnchorObject(*a_follow, {a_offset.x, a_offset.y, 0});
  } else {
    SetPosition({a_offset.x, a_offset.y, 0});
  }
}

void HUDFloatyTxt::EmitFloatyTextFromObject(const Ref<LocalizationText>& a_message, SceneObject* a_follow,
                                            Vector2 a_offset, int32_t a_seconds, MsgType a_type,
                                            const Ref<MadlibBlock>& a_madlibs) {
  HUDFloatyTxt* floaty = GetNewFloatyText();
  if (!floaty) return;
  floaty->Place(a_follow, a_offset);
  floaty->InitFloatyMessage(a_message, a_madlibs, a_seconds, a_type);
}

void HUDFloatyTxt::EmitFloatyTextFromObject(const std::string& a_message, SceneObject* a_follow, Vector2 a_offset,
                                            int32_t a_seconds, MsgType a_type) {
  HUDFloatyTxt* floaty = GetNewFloatyText();
  if (!floaty) return;
  floaty->Place(a_follow, a_offset);
  floaty->InitFloatyMessage(a_message, a_seconds, a_type);
}

SceneObject* HUDFloatyTxt::Center() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas && canvas->GetCanvasOffset() ? &canvas->GetCanvasOffset()->Owner() : nullptr;
}

void HUDFloatyTxt::EmitCenteredFloatyText(const Ref<LocalizationText>& a_message, int32_t a_seconds, MsgType a_type,
                                          const Ref<MadlibBlock>& a_madlibs) {
  EmitFloatyTextFromObject(a_message, Center(), {}, a_seconds, a_type, a_madlibs);
}

void HUDFloatyTxt::EmitFloatyText(const Ref<LocalizationText>& a_message, Vector3 a_position, int32_t a_seconds,
                                  MsgType a_type, const Ref<MadlibBlock>& a_madlibs) {
  EmitFloatyTextFromObject(a_message, nullptr, {a_position.x, a_position.y}, a_seconds, a_type, a_madlibs);
}

// --- Limit of one message per type ---

void HUDFloatyTxt::RemoveFloatTextType(MsgType a_type) {
  const auto found =
      std::ranges::find_if(sm_floatTextList, [&](const Ref<HUDFloatyTxt>& a) { return a && a->m_type == a_type; });
  if (found == sm_floatTextList.end()) return;
  const Ref<HUDFloatyTxt> older = *found;
  sm_floatTextList.erase(found);
  GameObjectPool::ReleaseToPool(older.Get());
}

void HUDFloatyTxt::Begin(int32_t a_seconds, MsgType a_type) {
  RemoveFloatTextType(a_type);
  if (m_animator) m_animator->speed = 1.0f / static_cast<float>(std::max(a_seconds, 1));
}

void HUDFloatyTxt::Join(MsgType a_type) {
  if (a_type != MsgType::DONT_LIMIT) sm_floatTextList.push_back(this);
  m_type = a_type;
}

void HUDFloatyTxt::InitFloatyMessage(const std::string& a_message, int32_t a_seconds, MsgType a_type) {
  Begin(a_seconds, a_type);
  Text_Extension::SetText(m_textField, a_message);
  Join(a_type);
}

void HUDFloatyTxt::InitFloatyMessage(const Ref<LocalizationText>& a_message, const Ref<MadlibBlock>& a_madlibs,
                                     int32_t a_seconds, MsgType a_type) {
  Begin(a_seconds, a_type);
  UIUtils::SetText(m_textField, a_message, a_madlibs);
  Join(a_type);
}

void HUDFloatyTxt::OnDisabled() {
  if (m_type != MsgType::DONT_LIMIT) std::erase(sm_floatTextList, Ref<HUDFloatyTxt>(this));
}

void HUDFloatyTxt::Animator_OnAnimationComplete() {
  GameObjectPool::ReleaseToPool(this);
}

// --- Position ---

void HUDFloatyTxt::SetTheParentData(SceneObject* a_parent) {
  Owner().SetParent(a_parent, Keep::Local);
}

void HUDFloatyTxt::SetAnchorObject(const SceneObject& a_object, Vector3 a_offset) {
  SetPosition(a_object.Position(), {a_offset.x, a_offset.y});
}

void HUDFloatyTxt::SetPosition(Vector3 a_position) {
  Owner().SetLocalPosition(a_position);
  Start(Adjust());
}

void HUDFloatyTxt::SetPosition(Vector3 a_worldPosition, Vector2 a_offset) {
  Owner().SetPosition(a_worldPosition);
  if (ScreenRect* rect = Owner().Rect()) rect->SetAt(rect->At() + a_offset);
  const Vector3 local = Owner().LocalPosition();
  Owner().SetLocalPosition({local.x, local.y, 0});
  Start(Adjust());
}

// After the text's layout, moves the message inwards if it crosses the left or right edge of the canvas.
Routine HUDFloatyTxt::Adjust() {
  co_await EndOfFrame();
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const ScreenRect* plate = m_viewTransform ? m_viewTransform->Rect() : nullptr;
  if (!canvas || !canvas->OffsetTransform() || !plate) co_return;
  const ScreenRect& area = *canvas->OffsetTransform();
  const auto edges = [&](const ScreenRect& a_rect) {
    const auto corners = a_rect.Corners();
    return std::pair(area.Owner().PointToLocal(corners[1]).x, area.Owner().PointToLocal(corners[2]).x);
  };
  const auto [left, right] = edges(*plate);
  const auto [areaLeft, areaRight] = edges(area);
  Vector3 position = Owner().LocalPosition();
  if (right > areaRight) {
    position.x -= right - areaRight;
  } else if (left < areaLeft) {
    position.x += areaLeft - left;
  } else {
    co_return;
  }
  Owner().SetLocalPosition(position);
}

Routine HUDFloatyTxt::EndFrameBoundsCheck() {
  co_await EndOfFrame();
  const MainUICanvas* canvas = MainUICanvas::Instance();
  ScreenRect* rect = Owner().Rect();
  if (!canvas || !canvas->GetCanvasOffset() || !m_textField || !rect) co_return;
  const Insets& padding = canvas->GetCanvasOffset()->padding();
  const float margin = m_textField->Place().SizeDelta().x * 0.5f + EDGE_BUFFER_SIZE;
  const float lowest = margin + padding.left;
  const float highest = canvas->ScreenSize().x - margin - padding.right;
  if (rect->At().x < lowest) {
    rect->SetAtX(lowest);
  } else if (rect->At().x > highest) {
    rect->SetAtX(highest);
  }
}

// --- ArtifactHUDFloatyTxt ---

QORV_DESCRIBE(ArtifactHUDFloatyTxt) {}

ArtifactHUDFloatyTxt* ArtifactHUDFloatyTxt::GetNewArtifactFloatyText() {
  auto* floaty = GameObjectPool::GetFromPool<ArtifactHUDFloatyTxt>(GameSettings::Screens().ArtifactFloatyTxtTID());
  if (floaty) floaty->Appear();
  return floaty;
}

ArtifactHUDFloatyTxt* ArtifactHUDFloatyTxt::EmitCenteredArtifactFloatyText(const Ref<LocalizationText>& a_message,
                                                                           int32_t a_seconds, MsgType a_type,
                                                                           const Ref<MadlibBlock>& a_madlibs) {
  ArtifactHUDFloatyTxt* floaty = GetNewArtifactFloatyText();
  if (!floaty) return nullptr;
  floaty->Place(Center(), {});
  floaty->InitFloatyMessage(a_message, a_madlibs, a_seconds, a_type);
  return floaty;
}

}  // namespace qorv
