/*
 * Connects a row of toggles with the children of m_pages by their order. OnCreated collects the
 * toggles and shows the first page. From then on a page changes only after its toggle has switched
 * on: Show and SetTabActive merely set a toggle, and its onChanged leads through TabChanged to
 * ShowPage and onShown.
 */
#include "ui/widgets/TabPages.h"

#include <algorithm>

#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TabPages) {
  type.Add("pages", &Self::m_pages);
  QORV_FIELDS(onShown);
  QORV_METHODS(Show);
}

TabPages::TabPages() = default;
TabPages::~TabPages() = default;

void TabPages::OnCreated() {
  auto* set = Owner().GetOrAdd<ToggleSet>();
  for (int i = 0; i < Owner().ChildCount(); ++i) {
    Toggle* tab = Owner().Child(i)->Get<Toggle>();
    if (!tab) continue;
    // Counts toggles, not children: with the children tab, label, tab, the tabs get pages 0 and 1.
    const int page = static_cast<int>(m_tabs.size());
    m_tabs.emplace_back(tab);
    // m_page is still -1 unless Show was called earlier, so max selects page 0 by default.
    tab->SetQuietly(page == std::max(m_page, 0));
    tab->SetGroup(set);
    tab->onChanged.Add(this, [this, page](bool a_isOn) { TabChanged(page, a_isOn); });
  }
  ShowPage(std::max(m_page, 0));
}

void TabPages::OnStarted() {
  onShown.Raise(m_page);
}

void TabPages::Show(int a_page) {
  if (m_tabs.empty()) {  // not shown yet
    m_page = a_page;
  } else if (a_page >= 0 && a_page < static_cast<int>(m_tabs.size())) {
    m_tabs[static_cast<size_t>(a_page)]->SetOn(true);
  }
}

void TabPages::SetTabActive(int a_page, bool a_isActive) {
  m_tabs.at(static_cast<size_t>(a_page))->Owner().SetActive(a_isActive);
  // Another tab is needed only if the hidden one belongs to the page now shown.
  if (a_isActive || a_page != m_page) return;
  const auto other = std::ranges::find_if(m_tabs, [](const Ref<Toggle>& a) { return a->Owner().Active(); });
  if (other != m_tabs.end()) (*other)->SetOn(true);
}

void TabPages::TabChanged(int a_page, bool a_isOn) {
  // The tab that is switched off reports a change as well; only the one switched on counts.
  if (!a_isOn || a_page == m_page) return;
  ShowPage(a_page);
  onShown.Raise(a_page);
}

void TabPages::ShowPage(int a_page) {
  m_page = a_page;
  for (int i = 0; m_pages && i < m_pages->ChildCount(); ++i) m_pages->Child(i)->SetActive(i == a_page);
}

}  // namespace qorv
