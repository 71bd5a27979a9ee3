// Tabs that show their page: the first tab the first child of `pages`, and so on. It stands on the object that holds
// the tabs, toggles such as `Stock/Tab`, and needs no code:
//
//   { "name": "Tabs", "parts": [ {"type": "RowLayout"}, {"type": "TabPages", "pages": "#Window/Body/Pages"} ],
//     "children": [ {"use": "@Stock/Tab", "name": "Units"}, {"use": "@Stock/Tab", "name": "Towers"} ] }
#pragma once

#include <vector>

#include "engine/content/BoundEvent.h"

namespace qorv {

class Toggle;

class TabPages final : public Component {
  QORV_TYPE(TabPages, Component)
 public:
  TabPages();
  ~TabPages() override;

  // Another page is seen now; the first one is told, too.
  BoundEvent<int> onShown;

  int Page() const { return m_page; }
  void Show(int a_page);
  // Without a tab there is no way to its page.
  void SetTabActive(int a_page, bool a_isActive);

  void OnCreated() override;
  void OnStarted() override;

 private:
  void TabChanged(int a_page, bool a_isOn);
  void ShowPage(int a_page);

  Ref<SceneObject> m_pages;
  int m_page = -1;
  std::vector<Ref<Toggle>> m_tabs;
};

}  // namespace qorv
