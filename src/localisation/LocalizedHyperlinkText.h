// A localised text with links: "Read our <a href=https://x.example/p>Privacy Policy</a>". The mark-up is not shown.
// Tapping the words of a link opens its URL; taps elsewhere reach the controls below the text.
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "engine/screen/Button.h"
#include "engine/screen/HitFilter.h"
#include "localisation/LocalizedText.h"

namespace qorv {

class LocalizedHyperlinkText final : public LocalizedText {
  QORV_TYPE(LocalizedHyperlinkText, LocalizedText)
 public:
  // The first and last character of a link in the visible text, in UTF-16 code units.
  using CharRange = std::pair<int, int>;
  using Areas = std::vector<std::vector<Rect>>;  // for each occurrence of the link, one rectangle per line

  LocalizedHyperlinkText() = default;

  void SetText(std::string a_text) override;
  // The characters and areas of the links, by URL.
  const std::map<std::string, std::vector<CharRange>>& CharsIdForClass() const { return m_charsIdForClass; }
  const std::map<std::string, Areas>& AreaForClass() const { return m_areaForClass; }

  void OpenUrl(const PointerData& a_data);
  static void OpenUrl(const std::string& a_url);

  void OnStarted() override;

 protected:
  void BuildMesh(std::vector<ScreenVertex>& a_vertices) override;

 private:
  std::string OnBeforeValueChange(const std::string& a_text);
  void ShowButton(const std::string& a_url);
  void UpdateCachedAreas(const std::vector<ScreenVertex>& a_vertices);

  std::string sourceText;
  std::map<std::string, std::vector<CharRange>> m_charsIdForClass;
  std::map<std::string, Areas> m_areaForClass;
};

// An invisible button for the links with one URL. It covers the whole text, but only accepts taps on the words of these
// links. Its scene object is named after the URL.
class LocalizedHyperlinkTextButton final : public Button, public HitFilter {
  QORV_TYPE(LocalizedHyperlinkTextButton, Button)
 public:
  LocalizedHyperlinkTextButton() = default;

  std::string UrlString;
  Ref<LocalizedHyperlinkText> TargetText;

  void OnStarted() override;
  bool TakesHit(Vector2 a_pixel, const Camera* a_camera) override;
};

}  // namespace qorv
