/*
 * Loads the kinds of exhaustion and finds them by id. The manager's constructor loads the
 * manifest, and OnPostLoad, marked to run after JSON is read, builds the map that GetTemplate
 * searches. Changing the list later does not update that map.
 */
#include "simulation/player/ExhaustionTemplateManager.h"

#include <algorithm>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/TakeList.h"
#include "simulation/player/PlayerExhaustionData.h"

namespace qorv {

QORV_DESCRIBE(ExhaustionAutoResetHandler) {}
QORV_DESCRIBE_ENUM(ExhaustionAutoResetInfo::ExhaustionType) {
  QORV_MEMBERS(ExhaustionAutoResetInfo::ExhaustionType, Daily, Weekly);
}
QORV_DESCRIBE(ExhaustionAutoResetInfo) {
  QORV_FIELDS(m_exhaustionType, m_duration, m_resetDay);
}
QORV_DESCRIBE(ExhaustionTemplate) {
  QORV_FIELDS(m_templateID, m_debugName, m_unitResetCost, m_libraryResetCost, m_autoResetInfo, m_exhaustionCounts,
              DisplayName);
}
QORV_DESCRIBE(ExhaustionTemplateManifestContainer) {
  QORV_FIELDS(m_exhaustionTemplates);
}
QORV_DESCRIBE(ExhaustionTemplateManager) {}
QORV_DESCRIBE(ExhaustionTemplateManager::ExhaustionTemplateManifest) {
  type.In<ExhaustionTemplateManager>();
  QORV_FIELDS(m_exhaustionTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

Ref<ExhaustionAutoResetHandler> ExhaustionAutoResetInfo::CreateResetHandler(const DateTime& a_now) const {
  int32_t days = m_duration;
  if (m_exhaustionType == ExhaustionType::Weekly) {
    // Counts the days to the next reset day. From Wednesday (3) to Monday (1) gives -2, and adding
    // 7 makes 5. If today is the reset day, 0 becomes 7, so the result is between 1 and 7 days.
    days = m_resetDay - static_cast<int32_t>(a_now.DayOfWeek());
    if (days < 1) days += 7;
  }
  return New<ExhaustionDayAutoResetHandler>(a_now + TimeSpan::FromDays(days));
}

ExhaustionTemplate::ExhaustionTemplate() = default;
ExhaustionTemplate::~ExhaustionTemplate() = default;

int32_t ExhaustionTemplate::GetLibraryResetCost(int32_t a_unitCount) const {
  if (a_unitCount < 1 || m_libraryResetCost.empty()) return 0;
  // The first cost is for one unit, hence the -1. With three costs, five units use min(5, 3) - 1 =
  // 2, the last entry.
  return m_libraryResetCost[std::min(static_cast<size_t>(a_unitCount), m_libraryResetCost.size()) - 1];
}

bool ExhaustionTemplateManager::ExhaustionTemplateManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, m_exhaustionTemplates, a_asset, &ExhaustionTemplateManifestContainer::m_exhaustionTemplates);
}

void ExhaustionTemplateManager::ExhaustionTemplateManifest::OnPostLoad() {
  // emplace does not replace an existing key, so without clearing, a second run would keep the old
  // templates.
  ExhaustionTemplateMap.clear();
  for (const auto& kind : m_exhaustionTemplates) ExhaustionTemplateMap.emplace(kind->m_templateID, kind);
}

ExhaustionTemplateManager::ExhaustionTemplateManager() {
  InitializeManager();
}
ExhaustionTemplateManager::~ExhaustionTemplateManager() = default;

void ExhaustionTemplateManager::InitializeManager() {
  Manifest = LoadManifestJSON<ExhaustionTemplateManifest>(EXHAUSTION_TEMPLATE_MANIFEST_TID);
}

ExhaustionTemplate* ExhaustionTemplateManager::GetTemplate(int32_t a_id) const {
  // Without a manifest every id counts as unknown, and callers get null.
  if (a_id < 1 || !Manifest) return nullptr;
  return FindIn(Manifest->ExhaustionTemplateMap, a_id);
}

}  // namespace qorv
