// Base classes for screens with tabs, of which exactly one is selected. Derive the screen from TabbedUI and its pages
// from TabPanelContents. The toggle of each tab must call TabPanelTab::HandleTabClicked when it is clicked.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class TabPanelContents;
class TabPanelTab;
class Toggle;

// Settings that a screen passes to its pages. Screens derive their own class.
class TabbedUIInitSettings : public Object {
  QORV_TYPE(TabbedUIInitSettings, Object)
 protected:
  TabbedUIInitSettings() = default;
};

class MenuPanelEntry : public Object {
  QORV_TYPE(MenuPanelEntry, Object)
 public:
  MenuPanelEntry();
  ~MenuPanelEntry() override;

  TabPanelContents* Contents() const;
  TabPanelTab* Tab() const;
  const std::string& Name() const { return m_menuName; }
  void SetSelected(bool a_selected);

 private:
  // Set by the .tree file. Tab and contents may be null.
  Ref<TabPanelContents> m_menuContents;
  Ref<TabPanelTab> m_menuTab;
  std::string m_menuName;
};

class TabbedUI : public Component {
  QORV_TYPE(TabbedUI, Component)
 public:
  using MenuPanelEntry = qorv::MenuPanelEntry;
  using TabbedUIInitSettings = qorv::TabbedUIInitSettings;

  ~TabbedUI() override;

  // Selects the entry with this name, or else the first one.
  virtual void Initialize(const std::string& a_name);
  void InitUI(const std::string& a_name, Ref<TabbedUIInitSettings> a_settings);
  virtual void Refresh();
  virtual void SetSelectedMenu(MenuPanelEntry* a_menu);
  TabPanelTab* GetTabWithID(std::string_view a_id) const;
  void HandleMenuTabClicked(TabPanelTab* a_tab);
  void Clear();
  bool OpeningTab() const { return m_openingTab; }  // true while InitUI changes the toggles

 protected:
  TabbedUI();

  // Set by the .tree file.
  std::vector<Ref<MenuPanelEntry>> m_menuPanelEntries;
  Ref<TabbedUIInitSettings> m_initSettings;

  Ref<MenuPanelEntry> m_selectedMenu;
  bool m_openingTab = false;
};

class TabPanelTab : public Component {
  QORV_TYPE(TabPanelTab, Component)
 public:
  TabPanelTab();
  ~TabPanelTab() override;

  Event<TabPanelTab*> OnTabClicked;

  void Initialize();
  virtual bool Visible() const { return true; }
  void SetSelected(bool a_selected);
  void HandleTabClicked() { OnTabClicked.Raise(this); }

 protected:
  // Set by the .tree file.
  Ref<Toggle> m_toggle;
};

class TabPanelContents : public Component {
  QORV_TYPE(TabPanelContents, Component)
 public:
  ~TabPanelContents() override;

  virtual void Initialize(Ref<TabbedUIInitSettings> a_initSettings, Ref<TabbedUI> a_menuUI);
  virtual void Refresh() {}
  virtual void SetSelected(bool /*a_selected*/) {}

 protected:
  TabPanelContents();

  Ref<TabbedUIInitSettings> m_initSettings;
  Ref<TabbedUI> m_menuUI;
};

}  // namespace qorv
