#include "ui/widgets/TabbedUI.h"

#include "client/NotBuilt.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TabbedUIInitSettings) {
  type.Namespace("Platform.UI");
}

QORV_DESCRIBE(MenuPanelEntry) {
  type.Namespace("Platform.UI");
  type.Add("m_menuContents", &Self::m_menuContents);
  type.Add("m_menuTab", &Self::m_menuTab);
  type.Add("m_menuName", &Self::m_menuName);
}

QORV_DESCRIBE(TabbedUI) {
  type.Namespace("Platform.UI");
  type.Add("m_menuPanelEntries", &Self::m_menuPanelEntries);
  type.Add("m_initSettings", &Self::m_initSettings);
}

QORV_DESCRIBE(TabPanelTab) {
  type.Namespace("Platform.UI");
  type.Add("m_toggle", &Self::m_toggle);
}

QORV_DESCRIBE(TabPanelContents) {
  type.Namespace("Platform.UI");
}

MenuPanelEntry::MenuPanelEntry() = default;
MenuPanelEntry::~MenuPanelEntry() = default;

TabPanelContents* MenuPanelEntry::Contents() const {
  NotBuilt("MenuPanelEntry::Contents");
}
TabPanelTab* MenuPanelEntry::Tab() const {
  NotBuilt("MenuPanelEntry::Tab");
}
void MenuPanelEntry::SetSelected(bool /*a_selected*/) {
  NotBuilt("MenuPanelEntry::SetSelected");
}

TabbedUI::TabbedUI() = default;
TabbedUI::~TabbedUI() = default;

void TabbedUI::Initialize(const std::string& /*a_name*/) {
  NotBuilt("TabbedUI::Initialize");
}
void TabbedUI::InitUI(const std::string& /*a_name*/, Ref<TabbedUIInitSettings> /*a_settings*/) {
  NotBuilt("TabbedUI::InitUI");
}
void TabbedUI::Refresh() {
  NotBuilt("TabbedUI::Refresh");
}
void TabbedUI::SetSelectedMenu(MenuPanelEntry* /*a_menu*/) {
  NotBuilt("TabbedUI::SetSelectedMenu");
}
TabPanelTab* TabbedUI::GetTabWithID(std::string_view /*a_id*/) const {
  NotBuilt("TabbedUI::GetTabWithID");
}
void TabbedUI::HandleMenuTabClicked(TabPanelTab* /*a_tab*/) {
  NotBuilt("TabbedUI::HandleMenuTabClicked");
}
void TabbedUI::Clear() {
  NotBuilt("TabbedUI::Clear");
}

TabPanelTab::TabPanelTab() = default;
TabPanelTab::~TabPanelTab() = default;

void TabPanelTab::Initialize() {
  NotBuilt("TabPanelTab::Initialize");
}
void TabPanelTab::SetSelected(bool /*a_selected*/) {
  NotBuilt("TabPanelTab::SetSelected");
}

TabPanelContents::TabPanelContents() = default;
TabPanelContents::~TabPanelContents() = default;

void TabPanelContents::Initialize(Ref<TabbedUIInitSettings> /*a_initSettings*/, Ref<TabbedUI> /*a_menuUI*/) {
  NotBuilt("TabPanelContents::Initialize");
}

}  // namespace qorv
