// Shows a web page where the device has no browser of its own to lay over the game: its title, its text, its links as
// buttons, and a cross. It comes and goes with the page.
#pragma once

#include <string>
#include <vector>

#include "engine/net/WebView.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Label;
class ScreenRect;
class ScrollView;

class WebPageUI final : public QorvBaseUI {
  QORV_TYPE(WebPageUI, QorvBaseUI)
 public:
  static constexpr int32_t c_tid = 7030001;

  WebPageUI();
  ~WebPageUI() override;

  // For a page that was just shown; it may have its panel already.
  static void Open(WebView& a_view);

  void BackButtonClicked() override;  // the cross, too

  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Bind(WebView& a_view);
  void OnLoadBegin(WebView* a_view, const std::string& a_url);
  void OnLoadComplete(WebView* a_view, bool a_fine, const std::string& a_message);
  void Fill();
  void AddLink(const std::string& a_caption, const std::string& a_address);

  // Set in the tree.
  Ref<ScreenRect> m_room;  // keeps clear of the page's insets
  Ref<Label> m_title;
  Ref<Label> m_text;
  Ref<ScrollView> m_scroll;
  Ref<SceneObject> m_link;  // each is made like this one
  Ref<SceneObject> m_spinner;

  Ref<WebView> m_view;
  std::vector<Ref<SceneObject>> m_links;
};

}  // namespace qorv
