#include "driver/screens/DisplayDescription.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <map>
#include <vector>

#include "driver/screens/ScreenChecks.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/CanvasContent.h"
#include "engine/screen/Control.h"
#include "engine/screen/Label.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/view/Drawn.h"
#include "foundation/patterns/Pattern.h"

namespace qorv {

namespace {

constexpr float c_faintest = 0.05f;

// Objects that differ between two players with the same record.
constexpr std::array c_random = {
    "Unit Container",  // walk around at random
    "Gate",            // open for walking units
    "Mascot",          // looks around at random
    "Tip",             // chosen at random
    "MeteorStrike",    // falls only once
    "TutorialHand",    // a tutorial starts only a minute after the previous one
    "Aside",
    "EventNotice",  // notifications appear and disappear
    "EventStartingNotice",
    "Passing",                               // a chat message
    "GlobalChatView",                        // chat messages
    "ChatMessageEntry",                      // messages of guild members
    "SegmentedLeaderboardParticipantEntry",  // other players continue to score
    "NarrowParticipantEntry",                // other players continue to score
};

// Mail is sorted by arrival, but after a start all mail arrives at once.
constexpr std::string_view c_unordered = "/Mails/";

template <class T>
std::string NameOf(const Ref<T>& a_asset) {
  return a_asset ? WithoutCloneSuffixes(a_asset->Name()) : "none";
}
std::string ColorText(Color a_color) {
  const auto part = [](float a_part) { return static_cast<int>(std::clamp(a_part, 0.0f, 1.0f) * 15 + 0.5f); };
  return fmt::format("#{:x}{:x}{:x}", part(a_color.r), part(a_color.g), part(a_color.b));
}

// Replaces times, because they change continuously.
std::string WithoutTimes(const std::string& a_text) {
  static const Pattern c_time("[0-9]+[dhms](?: [0-9]+[dhms])?|[0-9]+:[0-9]{2}");
  return fmt::format("{}", fmt::join(c_time.Split(std::string_view(a_text)), "some time"));
}

// Opacity of each visual that the canvases show.
using Opacities = std::map<const Visual*, float>;

std::string DescribeVisual(const Visual& a_visual, const Opacities& a_shown) {
  const auto shown = a_shown.find(&a_visual);
  if (shown == a_shown.end() || shown->second < c_faintest) return "";
  // A pulsing visual may be invisible at this moment.
  const bool isPulsing = a_visual.Get<Animator>() && !a_visual.Get<Animator>()->Clips().empty();
  if (!isPulsing && a_visual.GetColor().a * a_visual.Opacity() * shown->second < c_faintest) return "";
  const std::string shade = ColorText(a_visual.GetColor());
  if (const auto* label = dynamic_cast<const Label*>(&a_visual)) {
    std::string text = WithoutTimes(label->Text());
    std::ranges::replace(text, '\n', '|');
    return text.empty() ? "" : " \"" + text + "\" " + shade;
  }
  if (const auto* picture = dynamic_cast<const Picture*>(&a_visual)) {
    return fmt::format(" {} {:.2f} {}", NameOf(picture->GetSprite()), picture->FillAmount(), shade);
  }
  if (const auto* picture = dynamic_cast<const TexturePicture*>(&a_visual)) return " " + NameOf(picture->GetTexture());
  return "";
}

std::string DescribeState(const Component& a_component) {
  if (!a_component.Running()) return "";
  if (const auto* control = dynamic_cast<const Control*>(&a_component)) return control->Usable() ? " on" : " off";
  if (const auto* animator = dynamic_cast<const Animator*>(&a_component)) {
    const auto clips = animator->Clips();
    const bool hasAppeared = !clips.empty() && clips[0].name == "Unlock";  // the name of an island appears only once
    return clips.empty() || hasAppeared ? "" : " plays " + clips[0].name;
  }
  return "";
}

// Describes an object and its children. Children without a layout are sorted, because their order is not visible.
std::string DescribeObject(const SceneObject& a_object, const std::string& a_above, const Opacities& a_shown) {
  const std::string name = WithoutCloneSuffixes(a_object.Name());
  const bool isLeftOut = std::ranges::count(c_random, name) > 0;
  if (a_object.WillBeDestroyed() || !a_object.Shown() || isLeftOut || a_object.LocalScale().x == 0) return "";
  const std::string path = a_above + name;
  std::vector<std::string> parts;
  for (int i = 0; i < a_object.ChildCount(); ++i)
    parts.push_back(DescribeObject(*a_object.Child(i), path + "/", a_shown));
  const bool isOrdered = a_object.Get<LayoutGroup>() && path.find(c_unordered) == path.npos;
  if (!isOrdered) std::ranges::sort(parts);
  const std::string below = fmt::format("{}", fmt::join(parts, ""));
  std::string looks;
  for (const Ref<Component>& component : a_object.Components()) {
    if (const auto* visual = As<Visual>(component.Get())) looks += DescribeVisual(*visual, a_shown);
    const auto* drawn = As<Drawn>(component.Get());
    if (drawn && drawn->Running()) looks += " of " + NameOf(drawn->SharedMaterial());
  }
  // The state of an invisible control does not matter.
  if (a_object.Rect() && looks.empty() && below.empty()) return "";
  for (const Ref<Component>& component : a_object.Components()) looks += DescribeState(*component);
  return (looks.empty() ? "" : path + looks + "\n") + below;
}

}  // namespace

std::string DescribeDisplay() {
  Canvas::UpdateNow();
  Opacities shown;
  for (const auto& [canvas, entry] : CanvasContent::AllEntries()) shown[entry.visual] = entry.opacity;
  std::vector<std::string> parts;
  for (const SceneObject* root : Scenes::Roots()) parts.push_back(DescribeObject(*root, "", shown));
  std::ranges::sort(parts);
  return fmt::format("{}", fmt::join(parts, ""));
}

}  // namespace qorv
