/*
 * Describes the floating text message, its MsgType names and its artifact variant to the type
 * system, and defines the list that all messages share. The methods of both classes, apart from
 * constructors and destructors, pass their qualified name to NotBuilt and do nothing else.
 */
#include "ui/base/HUDFloatyTxt.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

// One list for all instances, empty at program start. Its entries are Refs, not plain pointers.
std::vector<Ref<HUDFloatyTxt>> HUDFloatyTxt::sm_floatTextList;

// The spelling must match the enumerators exactly, including names that begin with IDENFITY, or
// this does not compile. A new enumerator needs its own entry here.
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

// These strings are the lookup names of the fields; a renamed member can keep its old string so
// that existing data still finds it.
QORV_DESCRIBE(HUDFloatyTxt) {
  type.Add("m_viewTransform", &Self::m_viewTransform);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_textField", &Self::m_textField);
}

HUDFloatyTxt::HUDFloatyTxt() = default;
HUDFloatyTxt::~HUDFloatyTxt() = default;

// This overload takes a LocalizationText with a MadlibBlock for its arguments. The one below takes
// a std::string and no block, so its caller has to pass finished text. Both report the same name
// to NotBuilt, which therefore does not tell them apart.
void HUDFloatyTxt::EmitFloatyTextFromObject(const Ref<LocalizationText>&, SceneObject*, Vector2, int32_t, MsgType,
                                            const Ref<MadlibBlock>&) {
  NotBuilt("HUDFloatyTxt::EmitFloatyTextFromObject");
}
void HUDFloatyTxt::EmitFloatyTextFromObject(const std::string&, SceneObject*, Vector2, int32_t, MsgType) {
  NotBuilt("HUDFloatyTxt::EmitFloatyTextFromObject");
}
void HUDFloatyTxt::EmitCenteredFloatyText(const Ref<LocalizationText>&, int32_t, MsgType, const Ref<MadlibBlock>&) {
  NotBuilt("HUDFloatyTxt::EmitCenteredFloatyText");
}
void HUDFloatyTxt::EmitFloatyText(const Ref<LocalizationText>&, Vector3, int32_t, MsgType, const Ref<MadlibBlock>&) {
  NotBuilt("HUDFloatyTxt::EmitFloatyText");
}
// Promises a pointer but has no return statement, so NotBuilt must not return here; running off
// the end would be undefined behaviour. TakeFromPool and the two artifact methods depend on this
// too.
HUDFloatyTxt* HUDFloatyTxt::GetNewFloatyText() {
  NotBuilt("HUDFloatyTxt::GetNewFloatyText");
}
void HUDFloatyTxt::RemoveFloatTextType(MsgType) {
  NotBuilt("HUDFloatyTxt::RemoveFloatTextType");
}
// As with EmitFloatyTextFromObject, the two overloads differ in finished text versus
// LocalizationText with a MadlibBlock, and share one name in NotBuilt.
void HUDFloatyTxt::InitFloatyMessage(const std::string&, int32_t, MsgType) {
  NotBuilt("HUDFloatyTxt::InitFloatyMessage");
}
void HUDFloatyTxt::InitFloatyMessage(const Ref<LocalizationText>&, const Ref<MadlibBlock>&, int32_t, MsgType) {
  NotBuilt("HUDFloatyTxt::InitFloatyMessage");
}
void HUDFloatyTxt::SetTheParentData(SceneObject*) {
  NotBuilt("HUDFloatyTxt::SetTheParentData");
}
void HUDFloatyTxt::SetAnchorObject(const SceneObject&, Vector3) {
  NotBuilt("HUDFloatyTxt::SetAnchorObject");
}
void HUDFloatyTxt::SetPosition(Vector3) {
  NotBuilt("HUDFloatyTxt::SetPosition");
}
void HUDFloatyTxt::SetPosition(Vector3, Vector2) {
  NotBuilt("HUDFloatyTxt::SetPosition");
}
// The body has no co_await, co_yield or co_return, so this is an ordinary function and not a
// coroutine: NotBuilt runs at the moment of the call, not when the caller starts the Routine.
// Adjust behaves the same way.
Routine HUDFloatyTxt::EndFrameBoundsCheck() {
  NotBuilt("HUDFloatyTxt::EndFrameBoundsCheck");
}
void HUDFloatyTxt::Animator_OnAnimationComplete() {
  NotBuilt("HUDFloatyTxt::Animator_OnAnimationComplete");
}
void HUDFloatyTxt::OnDisabled() {
  NotBuilt("HUDFloatyTxt::OnDisabled");
}
HUDFloatyTxt* HUDFloatyTxt::TakeFromPool(int32_t) {
  NotBuilt("HUDFloatyTxt::TakeFromPool");
}
// The callback receives the message by reference, not by pointer, so it has no null case to
// handle.
void HUDFloatyTxt::Emit(SceneObject*, Vector2, const std::function<void(HUDFloatyTxt&)>&) {
  NotBuilt("HUDFloatyTxt::Emit");
}
void HUDFloatyTxt::Begin(int32_t, MsgType) {
  NotBuilt("HUDFloatyTxt::Begin");
}
Routine HUDFloatyTxt::Adjust() {
  NotBuilt("HUDFloatyTxt::Adjust");
}

// Registers the type without adding any fields of its own.
QORV_DESCRIBE(ArtifactHUDFloatyTxt) {}

ArtifactHUDFloatyTxt* ArtifactHUDFloatyTxt::GetNewArtifactFloatyText() {
  NotBuilt("ArtifactHUDFloatyTxt::GetNewArtifactFloatyText");
}
ArtifactHUDFloatyTxt* ArtifactHUDFloatyTxt::EmitCenteredArtifactFloatyText(const Ref<LocalizationText>&, int32_t,
                                                                           MsgType, const Ref<MadlibBlock>&) {
  NotBuilt("ArtifactHUDFloatyTxt::EmitCenteredArtifactFloatyText");
}

}  // namespace qorv
