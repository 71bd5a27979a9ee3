#include <gtest/gtest.h>

#include "engine/content/FileForm.h"
#include "engine/content/TreeFile.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Toggle.h"

namespace qorv {
namespace {

constexpr const char* c_dialog = R"(
  { "name": "Dialog", "layer": "UI",
    "rect": {"anchors": [0, 0, 1, 1], "size": [-100, -40], "at": [0, 10]},
    "parts": [{"type": "Picture", "color": [0, 0, 0, 0.5]}, {"type": "FadeGroup", "opacity": 0.5}],
    "children": [
      { "name": "Column", "rect": {"anchors": [0, 1, 1, 1], "pivot": [0.5, 1], "size": [0, 0]},
        "parts": [{"type": "ColumnLayout", "padding": {"left": 10, "right": 10}, "spacing": 5},
                  {"type": "FitToContent", "height": "Preferred"}],
        "children": [
          {"name": "Title", "parts": [{"type": "Engine.Label", "text": "Quit?", "size": 30, "alignment": "MiddleCenter"}]},
          {"name": "Close", "parts": [{"type": "Button", "onClick": [{"on": "#Column/Mark/Toggle", "call": "SetOn",
                                                                      "with": true}]},
                                      {"type": "SizeHint", "height": {"preferred": 50}}]},
          {"name": "Mark", "parts": [{"type": "Toggle", "on": false}, {"type": "SizeHint", "ignoresLayout": true}]}
        ] }
    ] })";

TEST(ScreenFileTest, ClonesAndArrangesAuthoredScreen) {
  Display::SetSize(1000, 500);
  const Ref<SceneObject> authored = As<SceneObject>(ReadTreeFile({"Dialog.tree", "Dialog", c_dialog}));
  Canvas* canvas = SceneObject::New("Canvas")->Add<Canvas>();
  SceneObject* dialog = SceneObject::Clone(*authored, &canvas->Owner());
  EXPECT_EQ(dialog->Rect()->Size(), Vector2(900, 460));
  EXPECT_EQ(dialog->Position(), Vector3(500, 260, 0));
  const ScreenRect& column = *dialog->FindChild("Column")->Rect();
  EXPECT_EQ(column.Width(), 900);  // correct before the first layout

  FrameLoop::Step(0.1f);
  Label* title = dialog->GetInChildren<Label>();
  EXPECT_EQ(title->Text(), "Quit?");
  EXPECT_FLOAT_EQ(column.Height(), title->Height() + 55);
  EXPECT_EQ(column.Owner().FindChild("Close")->Rect()->Height(), 50);

  dialog->GetInChildren<Button>()->Press();
  EXPECT_TRUE(dialog->GetInChildren<Toggle>()->On());
  EXPECT_FALSE(authored->GetInChildren<Toggle>(true)->On());

  // Clones of a live object have the correct size as well.
  SceneObject* copy = SceneObject::Clone(*dialog);
  EXPECT_EQ(copy->Rect()->Size(), Vector2(-100, -40));
  copy->SetParent(&canvas->Owner(), Keep::Local);
  EXPECT_EQ(copy->Rect()->Size(), Vector2(900, 460));
  EXPECT_EQ(copy->FindChild("Column")->Rect()->Width(), 900);
}

}  // namespace
}  // namespace qorv
