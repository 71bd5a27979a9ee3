/*
 * Goes through everything the canvases draw and reports labels whose text looks like a leftover or
 * a wrong number. An entry must first pass IsSeen; labels within text fields are skipped. FaultOf
 * then decides on the text without its tags, while the report quotes the label's text unchanged.
 */
#include "driver/screens/UnfilledTexts.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/CanvasContent.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/patterns/Pattern.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"

namespace qorv {

namespace {

// Compared with the product of three opacities: 0.5 * 0.5 * 0.3 is 0.075 and counts as unseen.
constexpr float c_faintest = 0.1f;

// The placeholder texts of the stock controls.
constexpr std::array c_placeholders = {"Name",
                                       "Title",
                                       "Tab",
                                       "What has happened",
                                       "What one does next",
                                       "What somebody says",
                                       "What the guild should know",
                                       "1,234,567",
                                       "9.99 €"};

bool IsSeen(const CanvasContent::Entry& a_entry) {
  const Visual& visual = *a_entry.visual;
  if (!(a_entry.opacity * visual.Opacity() * visual.GetColor().a > c_faintest)) return false;
  // The middle decides for the whole visual: a row scrolled so far that its centre leaves the clip
  // is ignored, although a part of it still shows.
  const Vector2 middle = a_entry.toCanvas.Point(Vector3(visual.Place().Area().Center())).XY();
  return !a_entry.clip || a_entry.clip->Contains(middle);
}

// A letter may have an unknown sender.
bool IsNameOfPerson(const SceneObject& a_object) {
  if (a_object.Name() != "Name" || !a_object.Parent() || a_object.Parent()->Name() != "Words") return false;
  const SceneObject* row = a_object.Parent()->Parent();
  return !row || !row->Name().starts_with("MailboxMessageRow");
}

// Returns the first fault that applies, or an empty text. Blank labels are settled first and are a
// fault only where a person's name belongs.
std::string FaultOf(const Label& a_label) {
  static const Pattern s_placeholder(R"(\$\w+\$|\{\d*\}|\?\?|^\*\*?\w+_\w+|\(Clone\)|\b-?nan\b)");
  // The minus must follow the start, a space or a bracket, and a unit, a slash or "of" must follow
  // the number. So "-3 of 5" and "-2h" match, but the range "3-5 min" does not.
  static const Pattern s_negative(R"((?:^|[\s(])[-−]\d+ ?(?:/|of\b|[dhms]\b|min\b))");
  const std::string text = RemoveTags(a_label.Text());
  const bool isBlank = text.find_first_not_of(" \n\t") == text.npos;
  if (isBlank) return IsNameOfPerson(a_label.Owner()) ? "has no name" : "";
  const auto* localised = a_label.Owner().Get<LocalizedText>();
  // A label with a localisation key may really say "Name" or "Title", so the key exempts it from
  // the list of stock texts, though not from the patterns.
  const bool isMeant =
      localised && localised->GetLocalizationText() && localised->GetLocalizationText()->Key().has_value();
  if (s_placeholder.IsIn(text) || (!isMeant && std::ranges::count(c_placeholders, text) > 0))
    return "was not filled in";
  return s_negative.IsIn(text) ? "is negative" : "";
}

}  // namespace

std::vector<std::string> UnfilledTexts() {
  std::vector<std::string> faults;
  for (const auto& [canvas, entry] : CanvasContent::AllEntries()) {
    if (!IsSeen(entry)) continue;
    const SceneObject& object = entry.visual->Owner();
    const auto* label = As<Label>(entry.visual);
    if (!label || object.GetInParents<TextInput>()) continue;
    const std::string fault = FaultOf(*label);
    if (!fault.empty()) faults.push_back(fmt::format("{} {}: \"{}\"", TreePath::Of(object), fault, label->Text()));
  }
  return faults;
}

}  // namespace qorv
