#include "simulation/town/land/EnvironmentInstance.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "simulation/town/land/EnvironmentTemplate.h"

namespace qorv {
namespace {

using enum Enums::ENVITYPE;

TEST(EnvironmentInstance, ChoosesAssetsOfTheEnvironment) {
  const auto content = New<EnvironmentManifestContainer>();
  for (const Enums::ENVITYPE kind : {FOREST, DESERT}) {
    const auto& land = content->EnvironmentTemplates.emplace_back(New<EnvironmentTemplate>());
    land->EnvironmentType = kind;
    land->OutskirtTID = kind == FOREST ? 1 : 3;
    land->OutskirtMeteorTID = kind == FOREST ? 2 : 4;
    land->PlotLandTIDs = {11, 12, 13};
  }
  Content::Add("Lands", EnvironmentManager::ENVIRONMENT_MANIFEST_TID, content);
  const auto manager = New<EnvironmentManager>();
  EXPECT_FALSE(manager->FindEnvironmentTemplate(SWAMP));

  EnvironmentInstance land(FOREST, manager->FindEnvironmentTemplate(FOREST), false);
  EXPECT_EQ(land.OutskirtTID(), 1);
  land.ChangeOutskirts(DESERT, true);
  EXPECT_EQ(land.OutskirtTID(), 4);
  EXPECT_EQ(land.EnvType(), DESERT);
  land.ChangeOutskirts(SWAMP, false);  // not in the content
  EXPECT_EQ(land.OutskirtTID(), 3);
  EXPECT_EQ(land.GetRandomPlotLandTID(1), 11);
  EXPECT_EQ(land.GetRandomPlotLandTID(4), 13);
  EXPECT_EQ(land.GetRoadVariantTID(0), 0);
}

}  // namespace
}  // namespace qorv
