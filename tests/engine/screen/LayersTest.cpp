#include "engine/screen/Layers.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

TEST(LayersTest, FindsLayersByName) {
  EXPECT_EQ(Layers::Find("BuildingTiles"), 8);
  EXPECT_EQ(Layers::Find("NeverDrawn"), 12);
  EXPECT_EQ(Layers::Find("NotHit"), 2);
  EXPECT_EQ(Layers::Find("building tiles"), -1);
  EXPECT_EQ(Layers::Find(""), -1);
  EXPECT_GT(Layers::SortingPlace("UI_FX"), Layers::SortingPlace("Default"));
}

}  // namespace
}  // namespace qorv
