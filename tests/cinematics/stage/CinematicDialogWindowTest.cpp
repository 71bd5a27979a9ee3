// Tests the layouts of speech bubbles in cinematics, with and without a portrait.
#include "ui/combat/CinematicDialogWindow.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScreenRect.h"
#include "tests/cinematics/TestStage.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {
namespace {

struct CinematicDialogWindowTest : testing::Test, TestStage {
  // Shows a speech bubble that stays open until the player continues.
  TestScreen Say(DialogTextOrientation a_orientation, DialogPosition a_position, int32_t a_portrait) {
    if (!stage) Play("[]");
    const auto dialog = New<CinematicDialogEntry>();
    dialog->m_dialogText = "Mind the towers.";
    dialog->m_speakerName = "Thimble";
    dialog->m_portraitTID = a_portrait;
    dialog->m_position = a_position;
    dialog->m_textOrientation = a_orientation;
    stage->EnqueueDialog(dialog);
    Seconds(1.5f);
    return TestScreen(CinematicDialogWindow::Current());
  }
};

}  // namespace

TEST_F(CinematicDialogWindowTest, FitsOnDisplayAndClosesOnPress) {
  constexpr int32_t c_face = 7100018;
  using enum DialogTextOrientation;
  for (const int32_t face : {c_face, 0}) {
    for (const DialogTextOrientation shape : {Right, Left, Top, Right_TailTop, Left_TailTop, Top_TailLeft}) {
      SCOPED_TRACE(static_cast<int>(shape) + face);
      const bool isRight = shape == Left || shape == Left_TailTop;
      const bool isHigh = shape == Right_TailTop || shape == Left_TailTop;
      const DialogPosition place = isHigh ? (isRight ? DialogPosition::TopRight : DialogPosition::TopLeft)
                                          : (isRight ? DialogPosition::BottomRight : DialogPosition::BottomLeft);
      const TestScreen bubble = Say(shape, place, face);
      ASSERT_TRUE(bubble.IsOpen());
      EXPECT_EQ(bubble.IsShown("Character"), face != 0);
      const Vector2 half = game.Canvas().OffsetTransform()->Size() * 0.5f;
      int shown = 0;
      for (const Button* button : bubble.Top()->GetAllInChildren<Button>()) {
        ++shown;
        for (const Vector3 corner : button->Owner().Rect()->Corners()) {
          const Vector3 at = game.Canvas().OffsetTransform()->Owner().PointToLocal(corner);
          EXPECT_LE(std::abs(at.x), half.x);
          EXPECT_LE(std::abs(at.y), half.y);
        }
      }
      EXPECT_EQ(shown, 1);
      CinematicDialogWindow::Current()->OnContinueButton();
      Seconds(0.25f);
      EXPECT_FALSE(CinematicDialogWindow::Current());
    }
  }
}

}  // namespace qorv
