#include "ui/options/QorvCreditsManager.h"

#include <fmt/format.h>

#include "foundation/collections/StableSort.h"
#include "foundation/text/CompareText.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(QorvCreditsEntryTemplate) {
  QORV_FIELDS(TitleLocKey, NameLocKey, TitleLocText, CreditsText);
}
QORV_DESCRIBE(QorvCreditsSectionTemplate) {
  QORV_FIELDS(SectionTitleLocKey, SectionTitleText, m_leads, m_contributors, SortContributers);
}
QORV_DESCRIBE(QorvCreditsManifestContainer) {
  QORV_FIELDS(m_sectionData);
}
QORV_DESCRIBE(QorvCreditsManager::QorvCreditsManifest) {
  type.In<QorvCreditsManager>();
  QORV_FIELDS(m_sectionData);
}
QORV_DESCRIBE(QorvCreditsManager) {}

QorvCreditsEntryTemplate::QorvCreditsEntryTemplate() = default;
QorvCreditsEntryTemplate::~QorvCreditsEntryTemplate() = default;

std::string QorvCreditsEntryTemplate::GetFullDisplayName() const {
  const std::string name = CreditsText ? CreditsText->Text() : "";
  if (TitleLocKey.empty()) return name;
  return fmt::format("{} {} {}", name, c_titleSeperator, TitleLocText ? TitleLocText->Text() : "");
}

int QorvCreditsEntryTemplate::CompareTo(const QorvCreditsEntryTemplate& a_obj) const {
  const std::strong_ordering order = CompareText(NameLocKey, a_obj.NameLocKey);
  return order < 0 ? -1 : order > 0;
}

QorvCreditsSectionTemplate::QorvCreditsSectionTemplate() = default;
QorvCreditsSectionTemplate::~QorvCreditsSectionTemplate() = default;

void QorvCreditsSectionTemplate::SortContributors() {
  if (!SortContributers) return;
  StableSort(m_contributors, [](const auto& a, const auto& b) { return a->CompareTo(*b); });
}

bool QorvCreditsManager::QorvCreditsManifest::InitFromAsset(TemplateObject* a_asset) {
  const Ref<QorvCreditsManifestContainer> container = As<QorvCreditsManifestContainer>(Ref<TemplateObject>(a_asset));
  if (!container) return false;
  m_sectionData = container->m_sectionData;
  return true;
}

QorvCreditsManager::QorvCreditsManager() {
  InitializeManager();
}
void QorvCreditsManager::InitializeManager() {
  Manifest = LoadManifestJSON<QorvCreditsManifest>(QORV_CREDITS_MANIFEST_TID);
}

}  // namespace qorv
