// Short messages that float up and fade out, such as "not enough gold", "saved" or the explanation of an icon. Only one
// message of each type is shown at a time, a newer one replaces the older one; DONT_LIMIT has no such limit.
//
//   HUDFloatyTxt::EmitCenteredFloatyText(text, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
#pragma once

#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Label;
class LocalizationText;
class MadlibBlock;

class HUDFloatyTxt : public Component {
  QORV_TYPE(HUDFloatyTxt, Component)
 public:
  enum class MsgType : int32_t {
    DONT_LIMIT,
    GENERIC_LIMITER,
    ONLY_ONE_CONSTRUCTION_AT_A_TIME,
    INVALID_BUILDING_LOCATION,
    NO_MORE_UPGRADES_FOR_BUILDING,
    EXPLAIN_EMPTY_WORKER_SLOT,
    INSUFFICIENT_RESOURCES,
    IDENTIFY_RESOURCE_SALVAGE,
    IDENTIFY_RESOURCE_FOOD,
    IDENTIFY_RESOURCE_ENERGY,
    IDENTIFY_TOWN_INFO,
    GOT_RESOURCE,
    NOT_ENOUGH_STORAGE_ROOM,
    INSUFFICIENT_RMT_FUNDS,
    NO_MORE_CHARGES1_ALLOWED,
    NO_MORE_CHARGES2_ALLOWED,
    CITIZEN_ALREADY_WORKS_HERE,
    IDENTIFY_SKILL_MECHANICAL,
    IDENTIFY_SKILL_NATURE,
    IDENTIFY_SKILL_SCIENCE,
    IDENTIFY_SKILL_SOCIAL,
    IDENTIFY_SKILL_USED,
    IDENFITY_CITIZEN_FOOD_ICON,
    IDENTIFY_CITIZEN_HEALTH_ICON,
    EXPLAIN_LOCKED_WORKER_SLOT,
    EXPLAIN_CITIZEN_LEVEL_TOO_LOW,
    IDENTIFY_VALUE_DPS,
    IDENTIFY_VALUE_SIZE,
    IDENTIFY_VALUE_SPEED,
    IDENTIFY_NO_ASSIGNED_JOB,
    IDENTIFY_CITIZEN_WEAPONSLOT_USE,
    NOT_ENOUGH_BEDS,
    IDENTIFY_BUILDING_THOUGHT_NOPOWER,
    IDENTIFY_BUILDING_THOUGHT_NOROAD,
    IDENTIFY_BUILDING_THOUGHT_NOWORKERS,
    IDENTIFY_BUILDING_HEALTH,
    IDENTIFY_BUILDING_CONSUMPTION,
    IDENTIFY_BUILDING_STORAGE,
    IDENTIFY_BUILDING_ENERGY_GENERATION,
    IDENTIFY_TOWN_LEVEL_TOO_LOW,
    COMBAT_SATELLITE_OUT_OF_AMMO,
    COMBAT_SATELLITE_BUILDING_DESTROYED,
    COMBAT_SATELLITE_DISABLED_COMBAT_OVER,
    COMBAT_INVALID_UNIT_PLACEMENT,
    COMBAT_UNIT_LOCKED,
    COMBAT_ABILITY_NEEDS_UNIT,
    COMBAT_ABILITY_ON_COOLDOWN,
    IDENFITY_ICON_BOOKS_NEEDED,
    IDENFITY_ICON_BOOKS_OWNED,
    IDENTIFY_ICON_RESOURCE_METAL,
    IDENTIFY_ICON_RESOURCE_FOOD,
    IDENTIFY_ICON_RESOURCE_GOO,
    IDENTIFY_ICON_RESOURCE_COINS,
    IDENTIFY_ICON_RESOURCE_BOOKS,
    HOWTO_UNLOCK_WORLD_MAP,
    STATUSEFFECT_BASE_NUMBER
  };
  static constexpr float EDGE_BUFFER_SIZE = 10;

  HUDFloatyTxt();
  ~HUDFloatyTxt() override;

  // Shows the message above a_follow; if that is null, a_offset is a position on the canvas.
  static void EmitFloatyTextFromObject(const Ref<LocalizationText>& a_message, SceneObject* a_follow, Vector2 a_offset,
                                       int32_t a_seconds, MsgType a_type, const Ref<MadlibBlock>& a_madlibs = nullptr);
  static void EmitFloatyTextFromObject(const std::string& a_message, SceneObject* a_follow, Vector2 a_offset,
                                       int32_t a_seconds, MsgType a_type);
  static void EmitCenteredFloatyText(const Ref<LocalizationText>& a_message, int32_t a_seconds, MsgType a_type,
                                     const Ref<MadlibBlock>& a_madlibs = nullptr);
  static void EmitFloatyText(const Ref<LocalizationText>& a_message, Vector3 a_position, int32_t a_seconds,
                             MsgType a_type, const Ref<MadlibBlock>& a_madlibs = nullptr);

  static HUDFloatyTxt* GetNewFloatyText();
  static void RemoveFloatTextType(MsgType a_type);

  void InitFloatyMessage(const std::string& a_message, int32_t a_seconds, MsgType a_type);
  void InitFloatyMessage(const Ref<LocalizationText>& a_message, const Ref<MadlibBlock>& a_madlibs, int32_t a_seconds,
                         MsgType a_type);
  void SetTheParentData(SceneObject* a_parent);
  void SetAnchorObject(const SceneObject& a_object, Vector3 a_offset);
  void SetPosition(Vector3 a_position);
  void SetPosition(Vector3 a_worldPosition, Vector2 a_offset);
  // At the end of the frame, moves the message sideways if its text would cross the left or right margin of the canvas.
  Routine EndFrameBoundsCheck();
  const Ref<Animator>& GetAnimator() const { return m_animator; }

  void Animator_OnAnimationComplete();

  void OnDisabled() override;

 protected:
  // Activates a pooled instance on the topmost layer of the canvas.
  void Appear();
  // Places it above a_follow; if that is null, a_offset is a position on the canvas.
  void Place(const SceneObject* a_follow, Vector2 a_offset);
  static SceneObject* Center();  // centre of the canvas; may be null

 private:
  void Begin(int32_t a_seconds, MsgType a_type);
  void Join(MsgType a_type);
  Routine Adjust();

  static std::vector<Ref<HUDFloatyTxt>> sm_floatTextList;  // the messages with a type other than DONT_LIMIT

  Ref<SceneObject> m_viewTransform;
  Ref<Animator> m_animator;
  Ref<Label> m_textField;
  MsgType m_type = MsgType::DONT_LIMIT;
};

QORV_ENUM(HUDFloatyTxt::MsgType)

// A HUDFloatyTxt in the style of the artifact screens.
class ArtifactHUDFloatyTxt final : public HUDFloatyTxt {
  QORV_TYPE(ArtifactHUDFloatyTxt, HUDFloatyTxt)
 public:
  static ArtifactHUDFloatyTxt* GetNewArtifactFloatyText();
  static ArtifactHUDFloatyTxt* EmitCenteredArtifactFloatyText(const Ref<LocalizationText>& a_message, int32_t a_seconds,
                                                              MsgType a_type,
                                                              const Ref<MadlibBlock>& a_madlibs = nullptr);
};

}  // namespace qorv
