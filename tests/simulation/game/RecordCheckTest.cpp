#include <gmock/gmock.h>

#include "engine/scene/Component.h"
#include "foundation/types/Describe.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

using testing::HasSubstr;

class Signpost : public Component {
  QORV_TYPE(Signpost, Component)
  std::vector<int32_t> m_pictureTIDs;
  int32_t m_regionID = 0;
};
QORV_DESCRIBE(Signpost) {
  QORV_FIELDS(m_pictureTIDs, m_regionID);
}

TEST(RecordCheckTest, ReportsMissingRecordsAndTexts) {
  constexpr const char* c_units = R"({"type": "UnitManifestContainer", "id": 1254059265, "m_templates": [
      {"UnitTemplateID": 4, "ActivePowerTID": %1, "Rarity": "NONE",
       "m_displayName": {"m_localizationSection": "Units", "m_localizationKey": "%2"},
       "ActivateEffectData": [{"m_effectResults": [{"m_baseResults": {"m_effectResults": {"m_results": [
           {"type": "ResApplyStatusEffect", "m_statusEffect": {"type": "PeriodicUnitSummon", "m_summonID": %3}}]}}}]}]}]})";
  const auto units = [&](const std::string& a_power, const std::string& a_name, const std::string& a_summoned) {
    std::string text = c_units;
    for (const auto& [sign, value] : {std::pair{"%1", a_power}, {"%2", a_name}, {"%3", a_summoned}}) {
      text.replace(text.find(sign), 2, value);
    }
    return text;
  };
  LogLines logged;
  ContentFiles files({{"resources/Units.data", units("1", "Kite", "4")},
                      {"resources/Strings/Units.txt", "Kite\nKite\nCaller\nSpark"},
                      {"resources/Powers.data", R"({"type": "CombatPowerManifestContainer", "id": 1576535230,
                                                    "CombatPowerTemplates": [{"m_templateID": 1}]})"}});
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();

  files.Write({{"resources/Units.data", units("2", "Spark", "101")}});
  EXPECT_FALSE(Content::CheckAll());
  for (const char* fault : {"Units.data: .m_templates[0].ActivePowerTID: there is no power 2",
                            "Units.data: .m_templates[0].m_displayName: there is no text Units_Spark",
                            "m_results[0].m_statusEffect.m_summonID: there is no unit 101"}) {
    EXPECT_THAT(logged.Text(), HasSubstr(fault));
  }
}

TEST(RecordCheckTest, ReportsRecordsAndTextsWithSameId) {
  LogLines logged;
  const ContentFiles files(
      {{"resources/Safes.data", R"({"type": "SafeManifestContainer", "id": 1940921804, "m_templates": [
          {"TemplateID": 11, "DisplayName": {"m_localizationSection": "Safes", "m_localizationKey": "Wood"}},
          {"TemplateID": 11}]})"},
       {"resources/Strings/Safes.txt", "Wood\nWooden safe\nWood\nOak safe"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_THAT(logged.Text(), HasSubstr("There are two records with the id of safe 11"));
  EXPECT_THAT(logged.Text(), HasSubstr("There are two texts Safes_Wood"));
}

// The kind of record that m_componentID refers to depends on m_componentType beside it.
TEST(RecordCheckTest, ReportsMissingPartsOfLiveEvents) {
  const auto events = [](const std::string& a_type, int32_t a_controller) {
    return R"({"type": "QorvEventManifestContainer", "id": 232725451, "m_eventTemplates": [{"m_templateID": 1,
        "m_lifetimeControllerData": {"m_controllerType": "WORLDEVENT", "m_controllerTemplateID": )" +
           std::to_string(a_controller) + R"(},
        "m_components": [{"m_componentID": 401, "m_componentType": ")" +
           a_type + R"("}]}],
      "m_mapComponentTemplates": {"m_componentTemplates": [{"m_templateID": 401}]},
      "m_worldEventLifetimeControllers": {"m_lifetimeControllerTempates": [{"TemplateID": 1}]}})";
  };
  LogLines logged;
  ContentFiles files({{"resources/Events.data", events("Map", 1)}});
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  files.Write({{"resources/Events.data", events("Market", 2)}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_THAT(logged.Text(), HasSubstr("m_componentID: there is no event part Market 401"));
  EXPECT_THAT(logged.Text(), HasSubstr("m_controllerTemplateID: there is no event controller WORLDEVENT 2"));
}

TEST(RecordCheckTest, RecognisesReferencesByTheirName) {
  LogLines logged;
  const ContentFiles files(
      {{"resources/Post.tree", R"({"name": "Post", "parts": [{"type": "Signpost", "m_regionID": 3}]})"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_THAT(logged.Text(), HasSubstr("Signpost.m_regionID: there is no region 3"));
}

// Otherwise the fault would be hidden among hundreds of references.
TEST(RecordCheckTest, IgnoresReferencesToDamagedManifest) {
  LogLines logged;
  const ContentFiles files(
      {{"resources/Regions.data", R"({"type": "RegionManifestContainer", "id": 712458237, "Regions": []})"},
       {"resources/Post.tree", R"({"name": "Post", "parts": [{"type": "Signpost", "m_regionID": 3}]})"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_GT(logged.Count("RegionManifestContainer has no such field"), 0u);
  EXPECT_EQ(logged.Count("there is no region"), 0u);
}

TEST(RecordCheckTest, ReportsMissingAssetsInTrees) {
  const auto post = [](const char* a_picture) {
    return std::string(R"({"id": 70, "name": "Post", "parts": [{"type": "Signpost", "m_pictureTIDs": [0, )") +
           a_picture + "]}]}";
  };
  LogLines logged;
  ContentFiles files({{"resources/Post.tree", post("70")}});
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  files.Write({{"resources/Post.tree", post("71")}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_THAT(logged.Text(), HasSubstr("Signpost.m_pictureTIDs[1]: there is no asset 71"));
}

}  // namespace
}  // namespace qorv
