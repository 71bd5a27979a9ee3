#include "driver/game/Tour.h"

#include <algorithm>
#include <vector>

#include "client/input/InputManager.h"
#include "client/world/WorldMapClientManager.h"
#include "driver/game/HomeState.h"
#include "driver/screens/DisplayDescription.h"
#include "driver/screens/ScreenChecks.h"
#include "driver/screens/SeenScreen.h"
#include "driver/screens/TouchTarget.h"
#include "engine/screen/Input.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

// A button of the town, and further buttons on the screen that it opens.
struct Place {
  const char* button;
  std::vector<const char*> inside;
};
static const std::vector<Place>& Places() {
  static const std::vector<Place> s_places = {
      {"Menu/Arsenal", {"Seats/Row/ArsenalSelectedUnitEntry(Clone)/Home"}},
      {"Menu/Shop", {}},
      {"Menu/Build", {}},
      {"Missions", {}},
      {"Trophies", {}},
      {"Buttons/Events",
       {"Rows/Harvest", "Rows/Purse", "Rows/Squatters", "Rows/Raid", "Rows/Loosening", "Rows/Meltdown"}},
      {"Buttons/Defence", {}},
      {"Chat/Open", {}},
      {"Side/Newspaper", {}},
      {"Side/Meteors", {}},
      {"Side/Friends", {"First/Members", "Side/Safe"}},
      {"Side/Options", {}},
      {"Town/Star", {}}};
  return s_places;
}

static std::string Press(std::string_view a_button) {
  return SeenScreen(&MainUICanvas::Instance()->Owner()).Press(a_button);
}

std::string Tour::DescribeAll() {
  m_text.clear();
  GoHome();
  // Opens the mailbox first, because after each start all mail is marked as new.
  Press("Side/Friends");
  WaitUntilIdle();
  Press("Tabs/Mail/Other");
  WaitUntilIdle();
  GoHome();
  Describe("Town");
  for (const Place& place : Places()) {
    GoHome();
    if (!Open(place.button)) continue;
    VisitTabs(place.button);
    for (const char* inside : place.inside) {
      GoHome();
      Press(place.button);
      WaitUntilIdle();
      Open(inside);
    }
  }
  VisitMaps();
  return m_text;
}

void Tour::WaitUntilIdle() {
  constexpr float c_longest = 30;
  m_pass(1);
  for (float i = 0; i < c_longest && (!LoadingScreen::IsHidden() || !HomeState::IsIdle() || IsAnimationPlaying());
       ++i) {
    m_pass(1);
  }
  m_pass(1);
}

void Tour::Tap(Vector2 a_at) const {
  constexpr float c_frame = 1.0f / 30;
  Input::FingerDown(1, a_at);
  m_pass(c_frame);
  Input::FingerUp(1, a_at);
  m_pass(c_frame);
}

void Tour::Describe(const std::string& a_place) {
  WaitUntilIdle();
  m_text += "=== " + a_place + "\n" + DescribeDisplay();
}

// Uses the back key, and the buttons that close a screen where the key has no effect.
void Tour::GoHome() {
  constexpr int c_longest = 20;
  for (int i = 0; i < c_longest && !HomeState::Blocker().empty(); ++i) {
    const std::vector<TouchTarget> controls = TouchTarget::Controls();
    auto way = controls.end();
    for (const char* name : HomeState::CloseButtons()) {  // the best match first
      if (way != controls.end()) break;
      way = std::ranges::find_if(controls, [name](const TouchTarget& a) { return a.Name().ends_with(name); });
    }
    i % 3 == 2 && way != controls.end() ? Tap(way->at) : SeenScreen::PressBack();
    WaitUntilIdle();
  }
  if (InputManager::HasInstance())
    InputManager::Instance()->DeselectCurrentObject();  // a tap may have selected a building
}

bool Tour::Open(const std::string& a_button) {
  const std::string fault = Press(a_button);
  if (fault.empty()) Describe(a_button);
  return fault.empty();
}

void Tour::VisitTabs(const std::string& a_place) {
  std::vector<std::string> seen;
  while (const std::optional<TouchTarget> tab = TouchTarget::NextTab(seen)) {
    Tap(tab->at);
    Describe(a_place + " " + seen.back());
  }
}

// --- Maps ---

void Tour::OpenWorldMap() {
  GoHome();
  Press("Attack");
  WaitUntilIdle();
  // The map opens at the region that was shown last.
  if (WorldMapClientManager::Instance()->WorldMapState() == WORLDMAP_STATE::OPEN_REGION) SeenScreen::PressBack();
  WaitUntilIdle();
}

void Tour::VisitMaps() {
  OpenWorldMap();
  Describe("World");
  std::vector<std::string> regions;
  for (const TouchTarget& region : TouchTarget::World()) regions.push_back(region.Name());
  for (const std::string& region : regions) {
    OpenWorldMap();
    const std::vector<TouchTarget> all = TouchTarget::World();
    const auto found = std::ranges::find(all, region, &TouchTarget::Name);
    if (found == all.end()) continue;
    Tap(found->at);
    Describe(region);
  }
  GoHome();
}

}  // namespace qorv
