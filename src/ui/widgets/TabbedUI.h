// Tabs, and the page that belongs to each: exactly one pair is selected. Screens with tabs derive from TabbedUI, their
// pages from TabPanelContents; a tab is a toggle whose click reaches TabPanelTab::HandleTabClicked.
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

// What a tabbed screen hands to its pages; screens derive their own.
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
  // Set in the content; tab and page may each be missing.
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

  // Selects the pair of that name, or the first.
  virtual void Initialize(const std::string& a_name);
  void InitUI(const std::string& a_name, Ref<TabbedUIInitSettings> a_settings);
  virtual void Refresh();
  virtual void SetSelectedMenu(MenuPanelEntry* a_menu);
  TabPanelTab* GetTabWithID(std::string_view a_id) const;
  void HandleMenuTabClicked(TabPanelTab* a_tab);
  void Clear();
  bool OpeningTab() const { return m_openingTab; }  // the toggles change by its own hand

 protected:
  TabbedUI();

  // Set in the content.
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
  // Set in the content.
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
