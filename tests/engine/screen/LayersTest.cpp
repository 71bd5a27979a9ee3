#include "engine/screen/Layers.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

TEST(LayersTest, TheContentNamesTheLayersThatCodeKnowsByNumber) {
  EXPECT_EQ(Layers::Find("BuildingTiles"), 8);
  EXPECT_EQ(Layers::Name(12), "NeverDrawn");
  EXPECT_EQ(Layers::Name(2), "NotHit");
  EXPECT_EQ(Layers::Find("building tiles"), -1);
  EXPECT_EQ(Layers::Find(""), -1);
  EXPECT_EQ(Layers::Name(32), "");
  EXPECT_GT(Layers::SortingPlace("UI_FX"), Layers::SortingPlace("Default"));
}

}  // namespace
}  // namespace qorv
