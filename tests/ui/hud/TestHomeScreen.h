// Test fixture with the top bar, the buttons and the resource bars around the town, connected as in the game. The
// player has completed the first tutorials.
#pragma once

#include <gtest/gtest.h>

#include "tests/support/TestScreens.h"

namespace qorv {

class ResourceBarPanel;
class ResourceHUD;
class TownHUDUI;
class WorldRegionTownNameHUDUI;

class TestHomeScreen : public testing::Test {
 protected:
  TestHomeScreen();
  ~TestHomeScreen() override;

  WorldRegionTownNameHUDUI& bar() const;
  TownHUDUI& buttons() const;
  ResourceHUD& resources() const;
  ResourceBarPanel& gold() const;

  TestGame game{"Trained"};
  TestScreen top = game.Open("WorldRegionTownNameHUDUI");
  TestScreen town = game.Open("TownHUDUI");
  TestScreen bars = game.Open("ResourceHUD");
};

}  // namespace qorv
