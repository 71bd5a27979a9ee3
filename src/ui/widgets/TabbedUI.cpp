/*
 * Keeps one menu entry selected and passes the selection on to its tab and contents. InitUI has to
 * run first: it initializes tabs and pages, subscribes to the tabs and selects the first entry to
 * show. After that a click travels from OnTabClicked to HandleMenuTabClicked, which looks up the
 * entry of the tab and hands it to SetSelectedMenu. Clear removes the subscriptions that InitUI
 * made.
 */
#include "ui/widgets/TabbedUI.h"

#include <algorithm>

#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(TabbedUIInitSettings) {
  type.Namespace("Platform.UI");
}

QORV_DESCRIBE(MenuPanelEntry) {
  type.Namespace("Platform.UI");
  QORV_FIELDS(m_menuContents, m_menuTab, m_menuName);
}

QORV_DESCRIBE(TabbedUI) {
  type.Namespace("Platform.UI");
  QORV_FIELDS(m_menuPanelEntries, m_initSettings);
}

QORV_DESCRIBE(TabPanelTab) {
  type.Namespace("Platform.UI");
  QORV_FIELDS(m_toggle);
}

QORV_DESCRIBE(TabPanelContents) {
  type.Namespace("Platform.UI");
}

MenuPanelEntry::MenuPanelEntry() = default;
MenuPanelEntry::~MenuPanelEntry() = default;

TabPanelContents* MenuPanelEntry::Contents() const {
  return m_menuContents.Get();
}
TabPanelTab* MenuPanelEntry::Tab() const {
  return m_menuTab.Get();
}
// The contents are activated or deactivated before their own SetSelected is called, so an override
// finds its object already in the new state.
void MenuPanelEntry::SetSelected(bool a_selected) {
  UIUtils::SetActive(m_menuContents, a_selected);
  if (m_menuContents) m_menuContents->SetSelected(a_selected);
  if (m_menuTab) m_menuTab->SetSelected(a_selected);
}

// --- TabbedUI ---

TabbedUI::TabbedUI() = default;
TabbedUI::~TabbedUI() = default;

void TabbedUI::Initialize(const std::string& a_name) {
  InitUI(a_name, m_initSettings);
}

void TabbedUI::InitUI(const std::string& a_name, Ref<TabbedUIInitSettings> a_settings) {
  // SetSelected changes toggles below. While this flag is set, HandleMenuTabClicked ignores clicks
  // that result from it, which could otherwise move the selection halfway through.
  m_openingTab = true;
  m_selectedMenu = nullptr;  // otherwise SetSelectedMenu would ignore the same entry
  for (const Ref<MenuPanelEntry>& entry : m_menuPanelEntries) {
    if (!entry) continue;
    if (TabPanelTab* tab = entry->Tab()) {
      tab->Initialize();
      tab->OnTabClicked.Add(this, &TabbedUI::HandleMenuTabClicked);
    }
    if (entry->Contents()) entry->Contents()->Initialize(a_settings, this);
    entry->SetSelected(false);
  }
  if (!m_menuPanelEntries.empty()) {
    // An empty a_name matches no entry, not even one with an empty name, and so leads to the first
    // entry. If that one is null, SetSelectedMenu returns and nothing is selected.
    const auto named = std::ranges::find_if(
        m_menuPanelEntries, [&](const Ref<MenuPanelEntry>& a) { return a && !a_name.empty() && a->Name() == a_name; });
    SetSelectedMenu(named == m_menuPanelEntries.end() ? m_menuPanelEntries.front().Get() : named->Get());
  }
  m_openingTab = false;
  // Refreshes the pages of all entries, not just the selected one, and only after the selection is
  // settled.
  Refresh();
}

void TabbedUI::Refresh() {
  for (const Ref<MenuPanelEntry>& entry : m_menuPanelEntries) {
    if (entry && entry->Contents()) entry->Contents()->Refresh();
  }
}

void TabbedUI::SetSelectedMenu(MenuPanelEntry* a_menu) {
  if (!a_menu || a_menu == m_selectedMenu.Get()) return;
  if (m_selectedMenu) m_selectedMenu->SetSelected(false);
  // Set before the new entry is told, so a page that selects the same entry again from its
  // SetSelected is stopped by the check above.
  m_selectedMenu = a_menu;
  a_menu->SetSelected(true);
}

// Null if no entry has this name, and also if the entry has no tab.
TabPanelTab* TabbedUI::GetTabWithID(std::string_view a_id) const {
  const auto found = std::ranges::find_if(
      m_menuPanelEntries, [&](const Ref<MenuPanelEntry>& a) { return a && !a_id.empty() && a->Name() == a_id; });
  return found == m_menuPanelEntries.end() ? nullptr : (*found)->Tab();
}

void TabbedUI::HandleMenuTabClicked(TabPanelTab* a_tab) {
  if (m_openingTab) return;
  const auto found = std::ranges::find_if(
      m_menuPanelEntries, [&](const Ref<MenuPanelEntry>& a) { return a && a_tab && a->Tab() == a_tab; });
  if (found != m_menuPanelEntries.end()) SetSelectedMenu(found->Get());
}

void TabbedUI::Clear() {
  for (const Ref<MenuPanelEntry>& entry : m_menuPanelEntries) {
    if (entry && entry->Tab()) entry->Tab()->OnTabClicked.Remove(this, &TabbedUI::HandleMenuTabClicked);
  }
}

// --- TabPanelTab and TabPanelContents ---

TabPanelTab::TabPanelTab() = default;
TabPanelTab::~TabPanelTab() = default;

void TabPanelTab::Initialize() {
  // Visible is read only here. If an override changes its answer later, the tab keeps its state
  // until the next Initialize.
  UIUtils::SetActive(this, Visible());
}
void TabPanelTab::SetSelected(bool a_selected) {
  UIUtils::SetIsOn(m_toggle, a_selected);
}

TabPanelContents::TabPanelContents() = default;
TabPanelContents::~TabPanelContents() = default;

// An override that does not call this must set both members itself, or they stay null.
void TabPanelContents::Initialize(Ref<TabbedUIInitSettings> a_initSettings, Ref<TabbedUI> a_menuUI) {
  m_initSettings = std::move(a_initSettings);
  m_menuUI = std::move(a_menuUI);
}

}  // namespace qorv
