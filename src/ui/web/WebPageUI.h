// Displays the content of a WebView: title, text with headings, links as buttons, and a close button. Closes itself
// when the WebView is hidden.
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
  static constexpr int32_t c_topTid = 7030002;  // above message boxes and loading screens

  WebPageUI();
  ~WebPageUI() override;

  // Opens a panel for a_view, unless it already has one.
  static void Open(WebView& a_view, bool a_isOnTop);

  void BackButtonClicked() override;  // also called by the close button

  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Bind(WebView& a_view);
  void OnLoadBegin(WebView* a_view, const std::string& a_url);
  void OnLoadComplete(WebView* a_view, bool a_fine, const std::string& a_message);
  void Fill();
  SceneObject* AddRow(const Ref<SceneObject>& a_template, const std::string& a_text);
  void AddLink(const std::string& a_caption, const std::string& a_address);

  // Set by the .tree file.
  Ref<ScreenRect> m_room;  // leaves the insets of the WebView free
  Ref<Label> m_title;
  Ref<ScrollView> m_scroll;
  Ref<SceneObject> m_heading;  // these three are hidden, and cloned for each row
  Ref<SceneObject> m_text;
  Ref<SceneObject> m_link;
  Ref<SceneObject> m_spinner;

  Ref<WebView> m_view;
  std::vector<Ref<SceneObject>> m_rows;
};

}  // namespace qorv
