#include "ui/options/CreditsUI.h"

#include "assets/AssetCacher.h"
#include "engine/screen/Label.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/SizeHint.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/options/QorvCreditsManager.h"

namespace qorv {

QORV_DESCRIBE(CreditEntry) {
  QORV_FIELDS(m_text);
}
QORV_DESCRIBE(CreditsUI) {
  QORV_FIELDS(m_creditEntryTID, m_CreditEntryParent, m_ScrollRate, m_scrollRect, m_contentMaskRect, m_topSpacerLE,
              m_bottomSpacerLE);
  QORV_METHODS(OnClose);
}
QORV_DESCRIBE(CreditsDragger) {
  QORV_FIELDS(m_parent);
}

CreditEntry::CreditEntry() = default;
CreditEntry::~CreditEntry() = default;
CreditsUI::CreditsUI() = default;
CreditsUI::~CreditsUI() = default;
CreditsDragger::CreditsDragger() = default;
CreditsDragger::~CreditsDragger() = default;

void CreditEntry::Init(const std::string& a_text) {
  if (m_text) m_text->SetText(a_text);
}

void CreditsUI::Init() {
  if (m_initComplete) return;
  constexpr float c_below = 15;      // distance of the first line from the bottom of the window
  constexpr float c_shortest = 276;  // height of a window that needs no space after the last line
  const float height = m_contentMaskRect ? m_contentMaskRect->Height() : 0;
  if (m_topSpacerLE) m_topSpacerLE->SetPreferredHeight(height + c_below);
  if (m_bottomSpacerLE) m_bottomSpacerLE->SetPreferredHeight((height - c_shortest) * 0.5f);
  m_cachedTransform = m_scrollRect ? m_scrollRect->Content() : nullptr;
  FillLines();
  m_initComplete = true;
}

void CreditsUI::FillLines() {
  const QorvCreditsManager& credits = CoreManager::Ensure<QorvCreditsManager>();
  if (!credits.Manifest) return;
  const auto addNames = [this](const std::vector<Ref<QorvCreditsEntryTemplate>>& a_names) {
    for (const Ref<QorvCreditsEntryTemplate>& name : a_names) {
      AddLine(name->GetFullDisplayName() + (name == a_names.back() ? "\n" : ""));
    }
  };
  for (const Ref<QorvCreditsSectionTemplate>& section : credits.Manifest->m_sectionData) {
    const std::string title = section->SectionTitleText ? section->SectionTitleText->Text() : "";
    AddLine("<size=48>" + title + "</size>\n");
    addNames(section->m_leads);
    section->SortContributors();
    addNames(section->m_contributors);
  }
}

void CreditsUI::AddLine(const std::string& a_text) {
  if (!m_CreditEntryParent) return;
  auto* line = AssetCacher::Get().InstantiateComponent<CreditEntry>(m_creditEntryTID, &m_CreditEntryParent->Owner());
  if (line) line->Init(a_text);
}

void CreditsUI::OnFrame() {
  if (!m_initComplete || m_dragging || !m_cachedTransform) return;
  m_cachedTransform->SetAt(m_cachedTransform->At() + Vector2(0, m_ScrollRate * Clock::Step()));
}

void CreditsDragger::OnPointerDown(PointerData& /*a_data*/) {
  if (m_parent) m_parent->Hold(true);
}
void CreditsDragger::OnPointerUp(PointerData& /*a_data*/) {
  if (m_parent) m_parent->Hold(false);
}

}  // namespace qorv
