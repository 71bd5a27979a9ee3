#include "driver/screens/CoveredContent.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "driver/screens/VisibleParts.h"
#include "engine/content/Content.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Control.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"

namespace qorv {

namespace {

// Overlaps that are intended, given by parts of the names below and above.
struct IntendedOverlap {
  std::string_view below;
  std::string_view above;
};
constexpr IntendedOverlap c_intended[] = {
    {"", "/Badge"},                        // hangs over the corner of its owner
    {"", "/New/"},                         // hangs over the corner of its owner
    {"", "/ConsoleButton"},                // does not exist for players
    {"", "/TutorialHand"},                 // points at the control
    {"", "/TargetBang"},                   // points at the control
    {"", "/TutorialDialogPopup"},          // blocks everything until it has been read
    {"/Bar", "/Aside"},                    // is not needed any more once the player scrolls
    {"/Library/", "/Aside"},               // covers only items that were not found yet
    {"", "/UnitStatDetailsUI"},            // was opened by the player, and closes with the next tap
    {"/Crates/", "/SurvivalRewardPopup"},  // was opened by the player, and closes with the next tap
    {"/ArsenalUI", "/CrystalInspection"},  // was opened by the player, and can be closed
    {"", "/HUDFloatyTxt"},                 // moves away by itself
    {"/AchievementNotice", "/Aside"},      // disappears by itself
    {"", "SafeOpenUI(Clone)/Value/Text"},  // flies from the card to the resource bar
    {"Shower", ""},                        // rewards fly to their counters
    {"", "Shower"},
    {"/Others/Tab", "/Strip"},            // is partly behind its page
    {"/Thimble", "/Stand"},               // the mascot stands behind the goods
    {"/QuestPrompt", ""},                 // hangs over a citizen who walks around
    {"/InWorld_Healthbar", ""},           // hangs over a building; the map can be dragged
    {"/Event/Board", ""},                 // only shows the leader; the event has its own screen
    {"/InWorld_CombatDragInfo", ""},      // follows the finger
    {"/InWorld", "/Window"},              // was opened on top of the town
    {"/InWorld", "/BuildingSelectedUI"},  // belongs to the selected building
    {"/Price", "/Locked"},                // explains why the button is disabled
    {"/Collect", "/Rewards/"},            // the reward is drawn on its button and ignores taps
    {"Bar(Clone)/Picked", "Bar(Clone)"},  // a tap next to the crystals deselects the unit
};

Rect RectOf(const SceneObject& a_object) {
  const auto corners = a_object.Rect()->Corners();
  return Rect::FromCorners(corners[0].XY(), corners[2].XY());
}

// Returns the root of the cloned tree: a screen, an entry of a list, or a sign in the world.
const SceneObject& CloneRootOf(const SceneObject& a_object) {
  const SceneObject* top = &a_object;
  while (top->Parent() && !top->Name().ends_with("(Clone)")) top = top->Parent();
  return *top;
}

bool FillsDisplay(const SceneObject& a_object) {
  const Rect place = RectOf(a_object);
  return place.width >= static_cast<float>(Display::Width()) && place.height >= static_cast<float>(Display::Height());
}

// Returns the control that the visual belongs to, or the visual's own object.
const SceneObject& ControlOrSelf(Visual& a_visual) {
  const Control* control = a_visual.Owner().GetInParents<Control>();
  const bool isPart = control && !As<Label>(&a_visual) && !FillsDisplay(control->Owner());
  return isPart ? control->Owner() : a_visual.Owner();
}

bool IsInWorld(const SceneObject& a_object) {
  return !a_object.Rect()->GetCanvas()->Root().IsOverlaid();
}

// Returns true for pictures that are neither a frame nor a background.
bool IsImage(Visual& a_visual) {
  const auto* picture = As<Picture>(&a_visual);
  return picture && picture->GetSprite() && picture->GetSprite()->Border() == Vector4();
}

// Returns true if the object below is a background or a frame, which other objects may cover.
bool MayBeCovered(Visual& a_below, Visual& a_above) {
  if (As<Label>(&a_below)) return false;
  const SceneObject& owner = ControlOrSelf(a_below);
  if (owner.Get<Control>()) return a_above.Owner().IsInside(&owner);
  return !IsImage(a_below) || a_above.Owner().IsInside(&CloneRootOf(owner));
}

bool IsIntended(const std::string& a_below, const std::string& a_above) {
  return std::ranges::any_of(c_intended, [&](const IntendedOverlap& a_overlap) {
    return a_below.find(a_overlap.below) != a_below.npos && a_above.find(a_overlap.above) != a_above.npos;
  });
}

void AddCovered(const VisibleParts& a_parts, std::vector<CoveredContent>& a_found) {
  constexpr int c_leastCells = 12;
  // Smaller parts may be covered, because icons can touch each other and the map can be dragged. Applies to all content
  // except texts.
  constexpr float c_leastShare = 0.06f;
  constexpr float c_leastShareInWorld = 0.15f;
  std::map<const SceneObject*, int> visibleCells;
  for (const auto& [visual, area] : a_parts.seen) visibleCells[&ControlOrSelf(*visual)] += area.count;
  std::map<std::pair<const SceneObject*, const SceneObject*>, VisibleParts::Area> overlaps;
  for (const auto& [pair, area] : a_parts.covered) {
    const auto& [below, above] = pair;
    if (!MayBeCovered(*below, *above)) overlaps[{&ControlOrSelf(*below), &ControlOrSelf(*above)}].Add(area);
  }
  std::map<const SceneObject*, int> coveredCells;
  for (const auto& [pair, area] : overlaps) coveredCells[pair.first] += area.count;
  for (const auto& [pair, area] : overlaps) {
    const auto& [below, above] = pair;
    const Label* text = below->Get<Label>();
    const int allCells = coveredCells[below] + visibleCells[below];
    if (area.count < c_leastCells) continue;
    // An object that is not visible at all is behind a window, except for signs on a map.
    if (visibleCells[below] == 0 && !IsInWorld(*below)) continue;
    const std::string name = TreePath::Of(*below);
    const std::string cover = TreePath::Of(*above);
    const bool isInWorld = IsInWorld(*below) || name.find("/InWorld/") != name.npos;
    const float leastShare = isInWorld ? c_leastShareInWorld : text ? 0 : c_leastShare;
    if (static_cast<float>(isInWorld ? coveredCells[below] : area.count) < leastShare * static_cast<float>(allCells))
      continue;
    if (IsIntended(name + "/", cover + "/")) continue;
    a_found.push_back({fmt::format("{}{} is covered by {}, {} of {} cells", name,
                                   text ? " \"" + text->Text() + "\"" : "", cover, area.count, allCells),
                       area.Bounds()});
  }
}

// Returns the window that contains the object, identified by its frame picture, or null.
const SceneObject* WindowOf(const SceneObject& a_object) {
  static const Ref<Sprite> frame = Content::Load<Sprite>("Stock/Window");
  for (const SceneObject* object = &a_object; object; object = object->Parent()) {
    const auto* picture = object->Get<Picture>();
    if (picture && picture->GetSprite() == frame) return object;
  }
  return nullptr;
}

// Adds parts that stick out of their window. Its header, buttons and badges are on the edge, and images may stick out.
void AddOutsideWindow(const VisibleParts& a_parts, std::vector<CoveredContent>& a_found) {
  constexpr float c_aside = 16;  // canvas units
  constexpr float c_below = 10;  // canvas units; applies to the lower half of the window
  for (const auto& [visual, area] : a_parts.seen) {
    const SceneObject* window = WindowOf(visual->Owner());
    if (!window || window == &visual->Owner() || IsImage(*visual)) continue;
    const Rect frame = RectOf(*window);
    const Rect seen = area.Bounds();
    const float unit = visual->Owner().WorldScale().x;
    const float aside = std::max(frame.x - seen.x, seen.Max().x - frame.Max().x);
    const float below = std::max(frame.y - seen.Center().y, seen.Center().y - frame.Max().y);
    if (aside < c_aside * unit && below < c_below * unit) continue;
    a_found.push_back({TreePath::Of(visual->Owner()) + " extends beyond its window", seen});
  }
}

// Returns the nearest parent with a background, such as a button or a text field. May be null.
const SceneObject* BackgroundOf(const SceneObject& a_object) {
  for (const SceneObject* object = &a_object; object; object = object->Parent()) {
    Visual* visual = object->Get<Picture>();
    if (visual && As<Picture>(visual)->GetSprite() && !IsImage(*visual)) return object;
  }
  return nullptr;
}

// Adds texts that stick out of their background.
void AddOutsideBackground(const VisibleParts& a_parts, std::vector<CoveredContent>& a_found) {
  constexpr float c_most = 3;  // canvas units
  for (const auto& [visual, area] : a_parts.seen) {
    const Label* text = As<Label>(visual);
    const SceneObject* background = text ? BackgroundOf(text->Owner()) : nullptr;
    if (!background) continue;
    const Rect frame = RectOf(*background);
    const Rect seen = area.Bounds();
    const bool isBeside = seen.Center().x < frame.x || seen.Center().x > frame.Max().x || seen.Center().y < frame.y ||
                          seen.Center().y > frame.Max().y;
    const float out =
        std::max({frame.x - seen.x, seen.Max().x - frame.Max().x, frame.y - seen.y, seen.Max().y - frame.Max().y});
    if (isBeside || out < c_most * text->Owner().WorldScale().x) continue;
    a_found.push_back({TreePath::Of(text->Owner()) + " \"" + text->Text() + "\" extends beyond its background", seen});
  }
}

// Adds texts that are cut off by the display's edge, except in lists and in the world, which can be scrolled.
void AddCutOff(const VisibleParts& a_parts, std::vector<CoveredContent>& a_found) {
  constexpr float c_most = 3;  // canvas units
  const Rect display(0, 0, static_cast<float>(Display::Width()), static_cast<float>(Display::Height()));
  for (const auto& [visual, area] : a_parts.seen) {
    const SceneObject& object = visual->Owner();
    if (!As<Label>(visual) || IsInWorld(object) || object.GetInParents<ScrollView>()) continue;
    const Rect whole = a_parts.whole.at(visual);
    const float out = std::max({-whole.x, -whole.y, whole.Max().x - display.width, whole.Max().y - display.height});
    const std::string name = TreePath::Of(object);
    if (out < c_most * object.WorldScale().x || IsIntended(name, "")) continue;
    a_found.push_back(
        {name + " \"" + As<Label>(visual)->Text() + "\" is cut off by the edge of the display", area.Bounds()});
  }
}

void AddNeedlessScrolling(const VisibleParts& a_parts, std::vector<CoveredContent>& a_found) {
  if (!Display::IsUpright()) return;
  for (const ScrollView* list : Scenes::All<ScrollView>()) {
    if (!list->vertical || !list->Content()) continue;
    const SceneObject* window = WindowOf(list->Owner());
    const bool isSeen = window && a_parts.seen.contains(window->Get<Picture>());
    if (!isSeen || IsIntended(TreePath::Of(list->Owner()), "") ||
        list->Content()->Height() <= list->View().Height() + 1)
      continue;
    const Rect frame = RectOf(*window);
    if (frame.height * 2 > static_cast<float>(Display::Height())) continue;
    a_found.push_back({TreePath::Of(list->Owner()) + " scrolls, though half of the display is free", frame});
  }
}

}  // namespace

std::vector<CoveredContent> CoveredContent::FindAll() {
  Canvas::UpdateNow();
  const VisibleParts parts;
  std::vector<CoveredContent> found;
  AddCovered(parts, found);
  AddOutsideWindow(parts, found);
  AddOutsideBackground(parts, found);
  AddCutOff(parts, found);
  AddNeedlessScrolling(parts, found);
  std::ranges::sort(found, {}, &CoveredContent::fault);
  return found;
}

}  // namespace qorv
