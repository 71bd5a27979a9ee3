#include "screens/Sights.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <map>
#include <vector>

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
#include "screens/ScreenLook.h"

namespace qorv {

namespace {

constexpr float c_faintest = 0.05f;

// What differs between two who see the same.
constexpr std::array c_chance = {
    "Unit Container",  // they walk as they like
    "Gate",            // for them
    "Mascot",          // looks around
    "Tip",             // another one each time
    "MeteorStrike",    // it falls once
    "TutorialHand",    // a lesson waits a minute after the one before
    "Aside",
    "EventNotice",  // notices come and go
    "EventStartingNotice",
    "Passing",                               // somebody says something
    "GlobalChatView",                        // many do
    "ChatMessageEntry",                      // so do the mates of a guild
    "SegmentedLeaderboardParticipantEntry",  // the others fight on
    "NarrowParticipantEntry",                // the same
};

// Letters lie in the order in which they came, and with a start they all come at once.
constexpr std::string_view c_asTheyCame = "/Mails/";

template <class T>
std::string NameOf(const Ref<T>& a_asset) {
  return a_asset ? WithoutCopies(a_asset->Name()) : "none";
}
std::string Shade(Color a_color) {
  const auto part = [](float a_part) { return static_cast<int>(std::clamp(a_part, 0.0f, 1.0f) * 15 + 0.5f); };
  return fmt::format("#{:x}{:x}{:x}", part(a_color.r), part(a_color.g), part(a_color.b));
}

// Clocks go on.
std::string WithoutTimes(const std::string& a_text) {
  static const Pattern c_time("[0-9]+[dhms](?: [0-9]+[dhms])?|[0-9]+:[0-9]{2}");
  return fmt::format("{}", fmt::join(c_time.Split(std::string_view(a_text)), "some time"));
}

// What the canvases show, and how opaque that leaves each.
using Opacities = std::map<const Visual*, float>;

std::string Look(const Visual& a_visual, const Opacities& a_shown) {
  const auto shown = a_shown.find(&a_visual);
  if (shown == a_shown.end() || shown->second < c_faintest) return "";
  // What pulses is seen now and then.
  const bool isPulsing = a_visual.Get<Animator>() && !a_visual.Get<Animator>()->Clips().empty();
  if (!isPulsing && a_visual.GetColor().a * a_visual.Opacity() * shown->second < c_faintest) return "";
  const std::string shade = Shade(a_visual.GetColor());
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

std::string State(const Component& a_component) {
  if (!a_component.Running()) return "";
  if (const auto* control = dynamic_cast<const Control*>(&a_component)) return control->Usable() ? " on" : " off";
  if (const auto* animator = dynamic_cast<const Animator*>(&a_component)) {
    const auto clips = animator->Clips();
    const bool hasAppeared =
        !clips.empty() && clips[0].name == "Unlock";  // an island's name, which then stays as it is
    return clips.empty() || hasAppeared ? "" : " plays " + clips[0].name;
  }
  return "";
}

// Where nothing lays them out, the order of siblings is not seen.
std::string Tell(const SceneObject& a_object, const std::string& a_above, const Opacities& a_shown) {
  const std::string name = WithoutCopies(a_object.Name());
  const bool isLeftOut = std::ranges::count(c_chance, name) > 0;
  if (a_object.Doomed() || !a_object.Shown() || isLeftOut || a_object.LocalScale().x == 0) return "";
  const std::string path = a_above + name;
  std::vector<std::string> parts;
  for (int i = 0; i < a_object.ChildCount(); ++i) parts.push_back(Tell(*a_object.Child(i), path + "/", a_shown));
  const bool isOrdered = a_object.Get<LayoutGroup>() && path.find(c_asTheyCame) == path.npos;
  if (!isOrdered) std::ranges::sort(parts);
  const std::string below = fmt::format("{}", fmt::join(parts, ""));
  std::string looks;
  for (const Ref<Component>& component : a_object.Components()) {
    if (const auto* visual = As<Visual>(component.Get())) looks += Look(*visual, a_shown);
    const auto* drawn = As<Drawn>(component.Get());
    if (drawn && drawn->Running()) looks += " of " + NameOf(drawn->SharedMaterial());
  }
  // A control of which nothing is seen has no state either.
  if (a_object.Rect() && looks.empty() && below.empty()) return "";
  for (const Ref<Component>& component : a_object.Components()) looks += State(*component);
  return (looks.empty() ? "" : path + looks + "\n") + below;
}

}  // namespace

std::string Sights() {
  Canvas::UpdateNow();
  Opacities shown;
  for (const auto& [canvas, entry] : CanvasContent::AllEntries()) shown[entry.visual] = entry.opacity;
  std::vector<std::string> parts;
  for (const SceneObject* root : Scenes::Roots()) parts.push_back(Tell(*root, "", shown));
  std::ranges::sort(parts);
  return fmt::format("{}", fmt::join(parts, ""));
}

}  // namespace qorv
