#include "ui/combat/CombatHintsManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/ETLAttributes.h"
#include "simulation/player/TownArmyList.h"
#include "ui/combat/ArmyRequirements.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CombatHintMessageTemplate::ButtonDestination) {
  QORV_MEMBERS(CombatHintMessageTemplate::ButtonDestination, None, ArtifactArsenal, TroopArsenal, Tips);
}
QORV_DESCRIBE(CombatHintMessageTemplate) {
  QORV_FIELDS(m_templateID, m_displaySpriteTID, m_messageText, m_buttonDestination);
}
QORV_DESCRIBE(CombatHintsTemplate) {
  QORV_FIELDS(m_requirements, m_messageTemplateIDs);
}
QORV_DESCRIBE(CombatHintsCategory) {
  QORV_FIELDS(m_requirements, m_combatHintsList);
}
QORV_DESCRIBE(CombatHintsContainer) {
  type.With(New<CreateETLObjectTypeAttribute>("CombatHintsContainer"));
  QORV_FIELDS(CombatHintsCategories, CombatHintsMessageTemplates);
}
QORV_DESCRIBE(CombatHintsManager::CombatHintsManifest) {
  type.In<CombatHintsManager>();
  QORV_FIELDS(CombatHintsCategories, CombatHintsMessageTemplates);
}
QORV_DESCRIBE(CombatHintsManager) {}

LogSubSystem& CombatHintsCategory::SubSys = LogSubSystem::Create("CombatHintsCategory", LogLevel::All);

CombatHintMessageTemplate::CombatHintMessageTemplate() = default;
CombatHintMessageTemplate::~CombatHintMessageTemplate() = default;
CombatHintsTemplate::CombatHintsTemplate() = default;
CombatHintsTemplate::~CombatHintsTemplate() = default;
CombatHintsCategory::CombatHintsCategory() = default;
CombatHintsCategory::~CombatHintsCategory() = default;

std::string CombatHintMessageTemplate::ToString() const {
  const EnumMember* destination = TypeOf<ButtonDestination>().FindMember(static_cast<int64_t>(m_buttonDestination));
  return fmt::format("TemplateID:{} Button:{} Text:{} DisplayTID{}", m_templateID, destination ? destination->name : "",
                     m_messageText ? m_messageText->Text() : "", m_displaySpriteTID);
}

static bool AreMet(const Ref<RequirementList>& a_requirements, EventParticipant& a_participant) {
  return !a_requirements || a_requirements->TestRequirement(a_participant);
}
bool CombatHintsTemplate::IsValid(EventParticipant& a_participant) const {
  return AreMet(m_requirements, a_participant);
}
bool CombatHintsCategory::IsValid(EventParticipant& a_participant) const {
  return AreMet(m_requirements, a_participant);
}
const CombatHintsTemplate* CombatHintsCategory::GetHints(EventParticipant& a_participant) const {
  const auto found = std::ranges::find_if(m_combatHintsList, [&](const auto& a) { return a->IsValid(a_participant); });
  return found == m_combatHintsList.end() ? nullptr : found->Get();
}

bool CombatHintsManager::CombatHintsManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<CombatHintsContainer>(a_asset);
  if (!container) return false;
  CombatHintsCategories = container->CombatHintsCategories;
  CombatHintsMessageTemplates = container->CombatHintsMessageTemplates;
  return true;
}

CombatHintsManager::CombatHintsManager() {
  InitializeManager();
}
void CombatHintsManager::InitializeManager() {
  Manifest = LoadManifestJSON<CombatHintsManifest>(COMBAT_HINTS_MANIFEST_TID);
}

CombatHintMessageTemplate* CombatHintsManager::GetMessageTemplate(int32_t a_id) const {
  if (!Manifest) return nullptr;
  const Messages& all = Manifest->CombatHintsMessageTemplates;
  const auto found = std::ranges::find(all, a_id, [](const auto& a) { return a->m_templateID; });
  return found == all.end() ? nullptr : found->Get();
}

// The player reaches the categories one after another. Uses the last one that has been reached.
CombatHintsManager::Messages CombatHintsManager::GetCombatHintMessageTemplates(TownArmyList* a_army) const {
  Messages messages;
  if (!Manifest) return messages;
  EventParticipant participant;
  participant.AddData(New<CombatHintsArmyListData>(a_army));
  const CombatHintsCategory* reached = nullptr;
  for (const Ref<CombatHintsCategory>& category : Manifest->CombatHintsCategories) {
    if (!category->IsValid(participant)) break;
    reached = category.Get();
  }
  const CombatHintsTemplate* hints = reached ? reached->GetHints(participant) : nullptr;
  if (!hints) return messages;
  for (const int32_t id : hints->m_messageTemplateIDs) {
    if (CombatHintMessageTemplate* message = GetMessageTemplate(id)) messages.emplace_back(message);
  }
  return messages;
}

}  // namespace qorv
