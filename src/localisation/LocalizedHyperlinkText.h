// A localised text with links: "Read our <a href=https://x.example/p>Privacy Policy</a>". The mark-up does not show; a
// tap on the words opens the address, a tap beside them reaches what lies below.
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
  // First and last character of the words in the displayed text, in 16-bit units.
  using CharRange = std::pair<int, int>;
  using Areas = std::vector<std::vector<Rect>>;  // for each occurrence one rectangle a line

  LocalizedHyperlinkText() = default;

  void SetText(std::string a_text) override;
  // By address.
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

// Covers the text for one address, and takes hits only on its words. Its object is named after the address.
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
