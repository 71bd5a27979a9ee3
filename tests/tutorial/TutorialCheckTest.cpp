// Tests the checks of tutorials and deep links in Content::CheckAll.
#include <gtest/gtest.h>

#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"

namespace qorv {

// Content without a fault must pass first. After that each row spoils a single value, so that a
// failed check can have only this cause.
TEST(TutorialCheckTest, ReportsUnknownNamesAndIds) {
  LogLines logged;
  // The ids come as text because they are pasted into the JSON as numbers. "Menu/Door" stays in
  // the list as a name that is found, next to the one under test.
  const auto tutorial = [](const char* a_button, const char* a_popup, const char* a_before) {
    return std::string(R"({"type": "TutorialSequence", "id": 71, "m_id": 10, "m_predecessor": )") + a_before +
           R"(, "m_tutorialActions": {"m_actions": [{"type": "StepSequenceAction", "m_steps": [{"m_stepActions": {"m_actions": [
             {"type": "ButtonInteractableAction", "m_buttonNames": ["Menu/Door", ")" +
           a_button + R"("]}, {"type": "PopupAction", "m_popupTID": )" + a_popup + "}]}}]}]}}";
  };
  // Home has two objects called Door, so a name need not be unique. The first tutorial also shows
  // that "Home(Clone)/Menu" is accepted for a tree named Home, and that a predecessor of 0 needs
  // no tutorial.
  ContentFiles files{{"resources/Home.tree", R"({"id": 70, "name": "Home", "children": [
                        {"name": "Menu", "children": [{"name": "Door"}, {"name": "Bell"}]}, {"name": "Door"}]})"},
                     {"resources/First.data", tutorial("Home(Clone)/Menu", "70", "0")}};
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  // "Home/Bell" is unknown although both names exist, because Bell lies below Menu: a path has to
  // name the direct parent.
  for (const auto& [button, popup, before, fault] : {std::tuple{"Dor", "70", "0", "no tree has an object Dor"},
                                                     {"Home/Bell", "70", "0", "no tree has an object Home/Bell"},
                                                     {"Door", "72", "0", "there is no asset 72"},
                                                     {"Door", "70", "9", "there is no tutorial 9"}}) {
    files.Write({{"resources/First.data", tutorial(button, popup, before)}});
    EXPECT_FALSE(Content::CheckAll());
    // The four texts differ, so a count of 1 holds even with the lines of earlier rows in the log.
    EXPECT_EQ(logged.Count(fault), 1u) << logged.Text();
  }
}

// The tutorial names no button, popup or predecessor, so only the result can be at fault. The
// check has to find it inside the nested lists of a step.
TEST(TutorialCheckTest, RejectsRanksThatOnlyClientKnows) {
  LogLines logged;
  ContentFiles files{{"resources/First.data",
                      R"({"type": "TutorialSequence", "id": 71, "m_id": 10, "m_tutorialActions": {"m_actions": [
                        {"type": "ResultsAction", "m_results": {"m_results": [
                          {"type": "SetPlayerToTutorialPvPBandResult", "m_bandLevel": 3}]}}]}})"}};
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("would lose this rank"), 1u) << logged.Text();
}

// a_result: the class of the link's result, and its fields.
static std::string Link(const std::string& a_result) {
  // The text goes right after "type":, so it brings its own quotes and can add fields, as in
  // "ResOpenUI", "m_uiTid": 71.
  return R"({"type": "DeepLinkSettings", "id": 70, "m_deepLinkClientData": [
           {"m_deepLinkTypeId": 3, "m_results": {"m_results": [{"type": )" +
         a_result + "}]}}]}";
}

// Both screens exist, so the second link is not refused for an unknown id but for the screen that
// it opens.
TEST(TutorialCheckTest, RejectsDeepLinksToScreensThatNeedData) {
  LogLines logged;
  ContentFiles files{{"resources/ArsenalUI.tree", R"({"id": 71, "name": "ArsenalUI"})"},
                     {"resources/CrystalInspectionUI.tree", R"({"id": 72, "name": "CrystalInspectionUI"})"},
                     {"resources/Links.data", Link(R"("ResOpenUI", "m_uiTid": 71)")}};
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  files.Write({{"resources/Links.data", Link(R"("ResOpenUI", "m_uiTid": 72)")}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("link 3 cannot open the screen CrystalInspectionUI"), 1u) << logged.Text();
}

// The two links differ only in the class of the result. The message must name the type id of the
// link, 3, and the refused class.
TEST(TutorialCheckTest, RejectsRewardsInDeepLinks) {
  LogLines logged;
  ContentFiles files{{"resources/Links.data", Link(R"("ResOpenEventUI")")}};
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  files.Write({{"resources/Links.data", Link(R"("RewardPlayerWithResourceRes")")}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("link 3 has RewardPlayerWithResourceRes"), 1u) << logged.Text();
}

}  // namespace qorv
