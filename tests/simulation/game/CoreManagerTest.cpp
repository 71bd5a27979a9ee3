/*
 * Loads a land manifest through CoreManager and checks when none is returned. Other ids than 0
 * name a content asset, which must have the right type, while id 0 reads JSON text from a fixed
 * path.
 */
#include "simulation/game/CoreManager.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "simulation/town/land/EnvironmentTemplate.h"

namespace qorv {
namespace {

// Gives access to the protected LoadManifestJSON.
struct Manager : CoreManager {
  void InitializeManager() override {}
  static Ref<EnvironmentManager::EnvironmentManifest> Load(int32_t a_tid) {
    return LoadManifestJSON<EnvironmentManager::EnvironmentManifest>(a_tid);
  }
};

TEST(CoreManager, RejectsAssetsOfOtherTypes) {
  const auto lands = New<EnvironmentManifestContainer>();
  lands->EnvironmentTemplates = {New<EnvironmentTemplate>()};
  Content::Add("Lands", 11, lands);
  Content::Add("Other", 12, New<TemplateObject>());
  ASSERT_TRUE(Manager::Load(11));
  EXPECT_EQ(Manager::Load(11)->EnvironmentTemplates, lands->EnvironmentTemplates);
  // Asset 12 exists but has another type, and 13 was never added. Both give null and no exception.
  EXPECT_FALSE(Manager::Load(12));
  EXPECT_FALSE(Manager::Load(13));
}

TEST(CoreManager, LoadsManifestFromTextForIdZero) {
  // No text has been added yet, so there is nothing to read.
  EXPECT_FALSE(Manager::Load(0));
  const auto written = New<EnvironmentManager::EnvironmentManifest>();
  written->EnvironmentTemplates = {New<EnvironmentTemplate>(), New<EnvironmentTemplate>()};
  const struct {
    std::string text;
    int32_t count;  // -1: no manifest is loaded
  } cases[] = {
      {SerializerBridge::ToJson(written), 2},
      {R"({"EnvironmentTemplates":[{}, {}]})", 2},
      {R"({"Obj":{"$type":"QorvSim.Common.TownData, QVClient"}})", 0},
      {R"({"EnvironmentTemplates":[{}, {}]}})", -1},
      {"no manifest", -1},
      {"", -1},
  };
  for (const auto& [text, count] : cases) {
    // Uses the same path in each round, so the new text has to take the place of the previous one.
    Content::Add("ConfigFiles/Manifest/EnvironmentManifest", 0, New<TextResource>(text));
    const auto manifest = Manager::Load(0);
    EXPECT_EQ(manifest ? static_cast<int32_t>(manifest->EnvironmentTemplates.size()) : -1, count) << text;
  }
}

}  // namespace
}  // namespace qorv
