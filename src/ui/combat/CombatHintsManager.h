// Hints for the player after a defeat. The content defines categories of hints, starting with those for beginners, with
// conditions on the army. For the same army and player, the hints are always the same.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

class EventParticipant;
class LocalizationText;
class LogSubSystem;
class RequirementList;
class TownArmyList;

class CombatHintMessageTemplate final : public Object {
  QORV_TYPE(CombatHintMessageTemplate, Object)
 public:
  // The screen that the button of the hint opens. None: the hint has no button.
  enum class ButtonDestination : int32_t { None, ArtifactArsenal, TroopArsenal, Tips };
  static constexpr const char* COMBAT_HINTS_MESSAGE_TABLE = "CombatHintMessageTable";
  static constexpr const char* STRING_KEY_FORMAT = "0000";

  CombatHintMessageTemplate();
  ~CombatHintMessageTemplate() override;
  int32_t GetIcon() const { return m_displaySpriteTID; }
  std::string ToString() const override;

  int32_t m_templateID = 0;
  int32_t m_displaySpriteTID = 0;
  Ref<LocalizationText> m_messageText;
  ButtonDestination m_buttonDestination = ButtonDestination::None;
};
QORV_ENUM(CombatHintMessageTemplate::ButtonDestination)

class CombatHintsTemplate final : public Object {
  QORV_TYPE(CombatHintsTemplate, Object)
 public:
  CombatHintsTemplate();
  ~CombatHintsTemplate() override;
  bool IsValid(EventParticipant& a_participant) const;

  Ref<RequirementList> m_requirements;
  std::vector<int32_t> m_messageTemplateIDs;  // in the displayed order
};

class CombatHintsCategory final : public Object {
  QORV_TYPE(CombatHintsCategory, Object)
 public:
  static LogSubSystem& SubSys;
  CombatHintsCategory();
  ~CombatHintsCategory() override;
  bool IsValid(EventParticipant& a_participant) const;
  // The first one whose conditions are met; may be null.
  const CombatHintsTemplate* GetHints(EventParticipant& a_participant) const;

  Ref<RequirementList> m_requirements;
  std::vector<Ref<CombatHintsTemplate>> m_combatHintsList;
};

// The root object of the authored asset.
class CombatHintsContainer final : public TemplateObject {
  QORV_TYPE(CombatHintsContainer, TemplateObject)
 public:
  std::vector<Ref<CombatHintsCategory>> CombatHintsCategories;
  std::vector<Ref<CombatHintMessageTemplate>> CombatHintsMessageTemplates;
};

class CombatHintsManager final : public ManagerOf<CombatHintsManager> {
  QORV_TYPE(CombatHintsManager, CoreManager)
 public:
  static constexpr int32_t COMBAT_HINTS_MANIFEST_TID = 430944860;

  class CombatHintsManifest final : public CoreManifest {
    QORV_TYPE(CombatHintsManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<CombatHintsCategory>> CombatHintsCategories;
    std::vector<Ref<CombatHintMessageTemplate>> CombatHintsMessageTemplates;
  };

  CombatHintsManager();
  void InitializeManager() override;

  using Messages = std::vector<Ref<CombatHintMessageTemplate>>;
  Messages GetCombatHintMessageTemplates(TownArmyList* a_army) const;
  CombatHintMessageTemplate* GetMessageTemplate(int32_t a_id) const;  // null if the id is unknown

  Ref<CombatHintsManifest> Manifest;  // null if the asset is missing
};

}  // namespace qorv
