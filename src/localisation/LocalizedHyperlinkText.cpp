#include "localisation/LocalizedHyperlinkText.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerTrigger.h"
#include "foundation/patterns/Pattern.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(LocalizedHyperlinkText) {}
QORV_DESCRIBE(LocalizedHyperlinkTextButton) {
  QORV_FIELDS(UrlString, TargetText);
}

namespace {

// Adds the rectangle around the characters from a_first to a_last, if they have vertices.
void AddBoundingRect(const std::vector<ScreenVertex>& a_vertices, int a_first, int a_last, std::vector<Rect>& a_area) {
  const size_t first = static_cast<size_t>(a_first) * 4;
  const size_t end = std::min(static_cast<size_t>(a_last + 1) * 4, a_vertices.size());
  if (first >= end) return;
  Vector2 min(a_vertices[first].at.x, a_vertices[first].at.y);
  Vector2 max = min;
  for (size_t i = first; i < end; ++i) {
    min = {std::min(min.x, a_vertices[i].at.x), std::min(min.y, a_vertices[i].at.y)};
    max = {std::max(max.x, a_vertices[i].at.x), std::max(max.y, a_vertices[i].at.y)};
  }
  a_area.push_back({min.x, min.y, max.x - min.x + 1, max.y - min.y + 1});
}

}  // namespace

void LocalizedHyperlinkText::SetText(std::string a_text) {
  if (a_text == sourceText) return;
  sourceText = std::move(a_text);
  Label::SetText(OnBeforeValueChange(sourceText));
  MarkText();  // the visible text may be the same, but with other links
}

std::string LocalizedHyperlinkText::OnBeforeValueChange(const std::string& a_text) {
  static const Pattern regex(R"(<a href=([^>\n\s]+)>(.*?)(</a>))", Pattern::DotMatchesAll);
  constexpr std::string_view end = "</a>";
  m_charsIdForClass.clear();
  m_areaForClass.clear();
  std::string shown;
  int length = 0;
  const std::vector<std::string_view> pieces = regex.Split(a_text);
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (i + 2 < pieces.size() && pieces[i + 2] == end) {
      std::string url(pieces[i]);
      std::erase(url, '"');
      const int last = length + static_cast<int>(Utf16Length(pieces[i + 1])) - 1;
      std::vector<CharRange>& ranges = m_charsIdForClass[url];
      ranges.emplace_back(length, last);
      if (ranges.size() == 1) ShowButton(url);
    } else if (pieces[i] != end) {
      shown += pieces[i];
      length += static_cast<int>(Utf16Length(pieces[i]));
    }
  }
  return shown;
}

void LocalizedHyperlinkText::ShowButton(const std::string& a_url) {
  SceneObject* object = Owner().FindChild(a_url);
  if (object) {
    object->SetActive(true);
  } else {
    if (Owner().IsTemplate() || !Device::Facts().playing) return;
    object = SceneObject::New(a_url, &Owner());
    object->Add<Picture>()->SetColor({0, 0, 0, 0});
    auto* button = object->Add<LocalizedHyperlinkTextButton>();
    button->UrlString = a_url;
    button->TargetText = this;
    const auto click = New<PointerEntry>(PointerEvent::PointerClick);
    click->onEvent.Add(this, [this](PointerData* a_data) { OpenUrl(*a_data); });
    object->Add<PointerTrigger>()->entries.push_back(click);
  }
  // Follows the size of the text, which may not have been laid out yet.
  ScreenRect& rect = object->MakeRect();
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetOffsets({}, {});
}

void LocalizedHyperlinkText::OpenUrl(const PointerData& a_data) {
  const SceneObject* object = a_data.selected ? a_data.selected.Get() : a_data.pressed.Get();
  const auto* button = object ? object->Get<LocalizedHyperlinkTextButton>() : nullptr;
  if (button) OpenUrl(button->UrlString);
}

void LocalizedHyperlinkText::OpenUrl(const std::string& a_url) {
  Device::OpenLink(a_url);
}

void LocalizedHyperlinkText::OnStarted() {
  LocalizedText::OnStarted();
  MarkMesh();
}

void LocalizedHyperlinkText::BuildMesh(std::vector<ScreenVertex>& a_vertices) {
  LocalizedText::BuildMesh(a_vertices);
  UpdateCachedAreas(a_vertices);
}

void LocalizedHyperlinkText::UpdateCachedAreas(const std::vector<ScreenVertex>& a_vertices) {
  const std::vector<int>& lines = Lines();
  m_areaForClass.clear();
  for (const auto& [url, ranges] : m_charsIdForClass) {
    for (const auto& [first, last] : ranges) {
      std::vector<Rect>& area = m_areaForClass[url].emplace_back();
      for (size_t i = 0; i < lines.size(); ++i) {
        const int lineLast = i + 1 < lines.size() ? lines[i + 1] - 1 : last;
        const int from = std::max(first, lines[i]);
        const int to = std::min(last, lineLast);
        if (from <= to) AddBoundingRect(a_vertices, from, to, area);
      }
    }
  }
}

void LocalizedHyperlinkTextButton::OnStarted() {
  Button::OnStarted();
  TargetText = Owner().GetInParents<LocalizedHyperlinkText>();
}

bool LocalizedHyperlinkTextButton::TakesHit(Vector2 a_pixel, const Camera* a_camera) {
  if (!TargetText) return false;
  const auto found = TargetText->AreaForClass().find(Owner().Name());
  if (found == TargetText->AreaForClass().end()) {
    Owner().SetActive(false);  // the text no longer contains this link
    return false;
  }
  Vector2 local;
  if (!Canvas::ScreenToLocal(TargetText->Place(), a_pixel, a_camera, local)) return false;
  return std::ranges::any_of(found->second, [&](const std::vector<Rect>& a_area) {
    return std::ranges::any_of(a_area, [&](const Rect& a_rect) { return a_rect.Contains(local); });
  });
}

}  // namespace qorv
