#include "ui/web/WebPageUI.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/web/WebPage.h"

namespace qorv {

QORV_DESCRIBE(WebPageUI) {
  QORV_FIELDS(m_room, m_title, m_scroll, m_heading, m_text, m_link, m_spinner);
}

WebPageUI::WebPageUI() = default;
WebPageUI::~WebPageUI() = default;

void WebPageUI::Open(WebView& a_view, bool a_isOnTop) {
  const std::vector<WebPageUI*> open = Scenes::All<WebPageUI>();
  const bool isOpen = std::ranges::any_of(
      open, [&](const WebPageUI* a_panel) { return a_panel->m_view == &a_view && !a_panel->IsClosing(); });
  if (isOpen || !MainUICanvas::HasInstance()) return;
  if (WebPageUI* panel = UIManager::Get().OpenUI<WebPageUI>(a_isOnTop ? c_topTid : c_tid)) panel->Bind(a_view);
}

void WebPageUI::Bind(WebView& a_view) {
  m_view = &a_view;
  a_view.OnLoadBegin.Add(this, &WebPageUI::OnLoadBegin);
  a_view.OnLoadComplete.Add(this, &WebPageUI::OnLoadComplete);
  if (m_room) {
    const float scale = MainUICanvas::Instance()->ScalingFactor;
    const EdgeInsets& insets = a_view.insets;
    m_room->SetOffsets(Vector2(insets.left, insets.bottom) * scale, Vector2(-insets.right, -insets.top) * scale);
  }
  Fill();
}

void WebPageUI::OnLoadBegin(WebView* a_view, const std::string& /*a_url*/) {
  UIUtils::SetActive(m_spinner, a_view->showsSpinner);
}
void WebPageUI::OnLoadComplete(WebView* /*a_view*/, bool a_fine, const std::string& /*a_message*/) {
  UIUtils::SetActive(m_spinner, false);
  if (a_fine) Fill();
}

void WebPageUI::Fill() {
  const WebPage page = WebPage::Read(m_view->PageText());
  if (m_title) m_title->SetText(page.title);
  for (const Ref<SceneObject>& row : std::exchange(m_rows, {})) Destroy(row);
  for (const auto& [text, isHeading] : page.paragraphs) AddRow(isHeading ? m_heading : m_text, text);
  for (const auto& [caption, address] : page.links) AddLink(caption, address);
  if (m_scroll) m_scroll->SetPosition({0, 1});
}

SceneObject* WebPageUI::AddRow(const Ref<SceneObject>& a_template, const std::string& a_text) {
  if (!a_template) return nullptr;
  SceneObject* row = SceneObject::Clone(*a_template, a_template->Parent());
  m_rows.emplace_back(row);
  row->SetActive(true);
  if (Label* label = row->GetInChildren<Label>()) label->SetText(a_text);
  return row;
}

void WebPageUI::AddLink(const std::string& a_caption, const std::string& a_address) {
  const SceneObject* row = AddRow(m_link, a_caption);
  if (Button* button = row ? row->Get<Button>() : nullptr) {
    button->onClick.Add(this, [this, a_address] {
      if (m_view) m_view->FollowLink(a_address);
    });
  }
}

void WebPageUI::BackButtonClicked() {
  // Close() returns false if a listener of the WebView keeps the page open.
  if (!m_view || !m_view->Visible() || m_view->Close()) BaseClose(true);
}

void WebPageUI::OnFrame() {
  if (!m_view || !m_view->Visible()) BaseClose(true);
}

// Also closes the WebView, because the player cannot close it without this panel.
void WebPageUI::OnDisabled() {
  QorvBaseUI::OnDisabled();
  if (const Ref<WebView> view = std::exchange(m_view, nullptr); view && view->Visible()) view->Close();
}

}  // namespace qorv
