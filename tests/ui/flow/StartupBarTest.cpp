/*
 * Checks how the progress of the startup steps becomes the fill and the percentage of the loading
 * bar. The fixture puts a bar and a text into a LoadingProgressUI and hands it to the flow; the
 * tests then raise OnStageStepComplete with a step, its progress and its total. The seven steps
 * used here have equal weight, and Clear ends the startup.
 */
#include "client/start/UpdateStep.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "tests/ui/flow/TestFlow.h"
#include "ui/base/loading/LoadingProgressUI.h"

namespace qorv {
namespace {

struct StartupBarTest : testing::Test {
  TestFlow test;
  Picture* bar = SceneObject::New("Bar")->Add<Picture>();
  Label* text = SceneObject::New("Text")->Add<Label>();

  StartupBarTest() {
    auto* view = SceneObject::New("Progress")->Add<LoadingProgressUI>();
    TestFlow::Set(*view, "m_barFill", Ref(bar));
    TestFlow::Set(*view, "m_LoadingText", Ref(text));
    TestFlow::Set(*test.flow, "m_loadingProgressUI", Ref(view));
  }
};

}  // namespace

TEST_F(StartupBarTest, SevenStepsFillBar) {
  using enum UpdateStep;
  EXPECT_FALSE(test.flow->IsLoading());
  for (const UpdateStep step : {LoginToServer, LoadingLocalData, ExternalAuthentication, LoadingPlayerData,
                                LoadingEnvironmentPrep, LoadingEnvironment}) {
    QorvUICentralizer::OnStageStepComplete(step, 7, 3);  // more progress than steps counts as complete
  }
  // Six of seven steps are complete: 6 / 7 = 0.857, which is cut to 85%. Counting 7 of 3 as more
  // than one whole step would push the bar too far.
  EXPECT_EQ(text->Text(), "85%");
  EXPECT_TRUE(test.flow->IsLoading());
  // A total of 0 gives no usable ratio. The step must count as not begun, so the text stays the
  // same.
  QorvUICentralizer::OnStageStepComplete(LoadingManifests, 0, 0);
  EXPECT_EQ(text->Text(), "85%");
  QorvUICentralizer::OnStageStepComplete(LoadingManifests, 12, 12);
  EXPECT_EQ(text->Text(), "100%");
  EXPECT_FLOAT_EQ(bar->FillAmount(), 1);
}

TEST_F(StartupBarTest, ManySmallStepsAlsoFillBar) {
  using enum UpdateStep;
  // Sevenths built up from many small fractions can miss 1 by a rounding error, and a percentage
  // that is cut would then show 99%.
  for (int i = 1; i <= 47; ++i) QorvUICentralizer::OnStageStepComplete(LoadingManifests, i, 47);
  for (const UpdateStep step : {LoginToServer, LoadingLocalData, ExternalAuthentication, LoadingPlayerData,
                                LoadingEnvironmentPrep, LoadingEnvironment}) {
    for (int i = 1; i <= 3; ++i) QorvUICentralizer::OnStageStepComplete(step, i, 3);
  }
  EXPECT_EQ(text->Text(), "100%");
}

TEST_F(StartupBarTest, RepeatedStepReplacesItsProgress) {
  QorvUICentralizer::OnStageStepComplete(UpdateStep::LoginToServer, 4, 5);
  const float before = bar->FillAmount();
  QorvUICentralizer::OnStageStepComplete(UpdateStep::LoginToServer, 2, 5);
  // Progress falls from 4/5 to 2/5 of one step, and a step is a seventh of the bar: 0.4 / 7 =
  // 5.714%. Adding the reports up would raise the bar instead.
  EXPECT_NEAR((before - bar->FillAmount()) * 100, 5.714f, 0.001f);
}

TEST_F(StartupBarTest, ClearCompletesStartup) {
  int32_t completions = 0;
  QorvUICentralizer::OnStartupComplete.Add(nullptr, [&] { ++completions; });
  QorvUICentralizer::OnStageStepComplete(UpdateStep::LoginToServer, 1, 5);
  QorvUICentralizer::Clear(false);
  // One step of seven has barely begun, so it is Clear and not the progress that ends loading
  // here.
  EXPECT_TRUE(test.client->ReadyToShow);
  EXPECT_FALSE(test.flow->IsLoading());
  EXPECT_EQ(completions, 1);
}

}  // namespace qorv
