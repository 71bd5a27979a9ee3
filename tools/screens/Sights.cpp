#include "screens/Sights.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Control.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/view/Drawn.h"
#include "foundation/patterns/Pattern.h"

namespace qorv {

namespace {

constexpr float c_faintest = 0.05f;

// What differs between two who see the same.
constexpr std::array c_chance = {
    "Unit Container",  // they walk as they like
    "Gate",            // for them
    "Mascot",          // looks around
    "Tip",             // another one each time
    "Strike",          // of a meteor, which falls once
    "EventNotice",     // notices come and go
    "EventStartingNotice",
    "Passing",         // somebody says something
    "GlobalChatView",  // many do
};

std::string Short(const std::string& a_name) {
  return a_name.substr(0, a_name.find("(Clone)"));
}
template <class T>
std::string NameOf(const Ref<T>& a_asset) {
  return a_asset ? Short(a_asset->Name()) : "none";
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

std::string Look(const Component& a_component, float a_opacity) {
  if (!a_component.Running()) return "";
  if (const auto* visual = dynamic_cast<const Visual*>(&a_component)) {
    // What pulses is seen now and then.
    const bool isPulsing = visual->Get<Animator>() && !visual->Get<Animator>()->Clips().empty();
    if (!isPulsing && visual->GetColor().a * visual->Opacity() * a_opacity < c_faintest) return "";
    const std::string shade = Shade(visual->GetColor());
    if (const auto* label = dynamic_cast<const Label*>(visual)) {
      std::string text = WithoutTimes(label->Text());
      std::ranges::replace(text, '\n', '|');
      return text.empty() ? "" : " \"" + text + "\" " + shade;
    }
    if (const auto* picture = dynamic_cast<const Picture*>(visual)) {
      return fmt::format(" {} {:.2f} {}", NameOf(picture->GetSprite()), picture->FillAmount(), shade);
    }
    if (const auto* picture = dynamic_cast<const TexturePicture*>(visual)) return " " + NameOf(picture->GetTexture());
    return "";
  }
  if (const auto* control = dynamic_cast<const Control*>(&a_component)) return control->Usable() ? " on" : " off";
  if (const auto* drawn = dynamic_cast<const Drawn*>(&a_component)) return " of " + NameOf(drawn->SharedMaterial());
  if (const auto* animator = dynamic_cast<const Animator*>(&a_component)) {
    const auto clips = animator->Clips();
    return clips.empty() ? "" : " plays " + clips[0].name;
  }
  return "";
}

// Where nothing lays them out, the order of siblings is not seen.
std::string Tell(const SceneObject& a_object, const std::string& a_above, float a_opacity) {
  const bool isLeftOut = std::ranges::count(c_chance, Short(a_object.Name())) > 0;
  if (a_object.Doomed() || !a_object.Shown() || isLeftOut) return "";
  if (const FadeGroup* group = a_object.Get<FadeGroup>()) a_opacity *= group->Opacity();
  if (a_opacity < c_faintest || a_object.LocalScale().x == 0) return "";
  const std::string path = a_above + Short(a_object.Name());
  std::string looks;
  for (const Ref<Component>& component : a_object.Components()) looks += Look(*component, a_opacity);
  std::vector<std::string> parts;
  for (int i = 0; i < a_object.ChildCount(); ++i) parts.push_back(Tell(*a_object.Child(i), path + "/", a_opacity));
  if (!a_object.Get<LayoutGroup>()) std::ranges::sort(parts);
  std::string text = looks.empty() ? "" : path + looks + "\n";
  for (const std::string& part : parts) text += part;
  return text;
}

}  // namespace

std::string Sights() {
  std::vector<std::string> parts;
  for (const SceneObject* root : Scenes::Roots()) parts.push_back(Tell(*root, "", 1));
  std::ranges::sort(parts);
  return fmt::format("{}", fmt::join(parts, ""));
}

}  // namespace qorv
