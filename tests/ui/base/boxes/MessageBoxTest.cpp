#include "ui/base/boxes/QorvPlatformMessageBox.h"

#include <gmock/gmock.h>

#include "client/input/InputManager.h"
#include "driver/game/TestFingers.h"
#include "engine/screen/Input.h"
#include "foundation/Errors.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/Reachability.h"
#include "net/ports/MessageBoxPort.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/loading/LoadingPopupUI.h"

namespace qorv {
namespace {

struct MessageBoxTest : testing::Test {
  static bool IsOpen(const Ref<QorvPlatformMessageBox>& a_box) { return a_box && a_box->Owner().Shown(); }
  void Settle() { game.Settle(); }

  TestGame game;
  Ref<LocalizationText> title = New<LocalizationText>("Screens", "NeedMoreGoldTitle");
  Ref<LocalizationText> question = New<LocalizationText>("Screens", "SellCrystal");
};

TEST_F(MessageBoxTest, ButtonCallbackCanOpenNextBox) {
  Ref<QorvPlatformMessageBox> next;
  int oks = 0;
  const Ref<QorvPlatformMessageBox> first = QorvPlatformMessageBox::QorvYesNo(
      title, question, [&] { next = QorvPlatformMessageBox::QorvOK(question, [&] { ++oks; }); });
  ASSERT_TRUE(first);
  Settle();
  EXPECT_EQ(TestScreen(first.Get()).Text("Title"), "Not enough gold");
  EXPECT_EQ(TestScreen(first.Get()).Text("Message"), "Sell this crystal?");
  EXPECT_EQ(TestScreen(first.Get()).Text("Stop/Caption"), "No");
  TestScreen(first.Get()).Press("Go");
  Settle();
  EXPECT_NE(first, next);
  EXPECT_FALSE(IsOpen(first));
  ASSERT_TRUE(IsOpen(next));
  EXPECT_EQ(TestScreen(next.Get()).Text("Title"), "");
  TestGame::PressBack();
  Settle();
  EXPECT_FALSE(IsOpen(next));
  EXPECT_EQ(oks, 0);
  EXPECT_FALSE(game.Input().IsUIWithFocus());
}

TEST_F(MessageBoxTest, AcceptsOneAnswerIfTwoButtonsAreTapped) {
  std::string answers;
  const TestScreen box(
      QorvPlatformMessageBox::QorvYesNo(title, question, [&] { answers += "yes "; }, [&] { answers += "no "; }));
  Settle();
  const Vector2 at[] = {box.Find("Stop")->Position().XY(), box.Find("Go")->Position().XY()};
  for (const int finger : {0, 1}) Input::FingerDown(finger, at[finger]);
  TestClock::Frames(1);
  for (const int finger : {0, 1}) Input::FingerUp(finger, at[finger]);
  Settle();
  EXPECT_EQ(answers, "no ");
}

TEST_F(MessageBoxTest, ClosesAfterErrorInAnswer) {
  const TestScreen box(
      QorvPlatformMessageBox::QorvOK(title, question, [] { throw MissingObject("The answer fails on purpose."); }));
  Settle();
  box.Press("Go");
  Settle();
  EXPECT_FALSE(box.IsOpen());
}

TEST_F(MessageBoxTest, ReusedBoxResetsAllowBackButton) {
  const Ref<QorvPlatformMessageBox> open = QorvPlatformMessageBox::QorvOK(question);
  Settle();
  open->CloseUI(false);
  Settle();
  const Ref<QorvPlatformMessageBox> blocking = QorvPlatformMessageBox::QorvOK(title, question);
  EXPECT_EQ(open, blocking);
  Settle();
  blocking->CloseUI(false);
  Settle();
  EXPECT_TRUE(IsOpen(blocking));
  blocking->ForceCloseUI();
  Settle();
  EXPECT_FALSE(IsOpen(blocking));
}

TEST_F(MessageBoxTest, EnablesButtonsForNextMessage) {
  const Ref<QorvPlatformMessageBox> choice = QorvPlatformMessageBox::QorvYesNo(title, question, nullptr);
  choice->SetButtonsEnabled(false);
  Settle();
  choice->CloseUI(false);
  Settle();
  int answers = 0;
  const Ref<QorvPlatformMessageBox> next = QorvPlatformMessageBox::QorvYesNo(title, question, [&] { ++answers; });
  EXPECT_EQ(next, choice);
  Settle();
  TestScreen(next.Get()).Press("Go");
  EXPECT_EQ(answers, 1);
}

TEST_F(MessageBoxTest, SomeBoxesRequireMessage) {
  const Ref<LocalizationText> none;
  EXPECT_FALSE(QorvPlatformMessageBox::QorvOK(title, none));
  EXPECT_FALSE(QorvPlatformMessageBox::QorvInfo(nullptr));
  EXPECT_FALSE(QorvPlatformMessageBox::SingleButtonDialog(title, nullptr, title));
  EXPECT_FALSE(QorvPlatformMessageBox::QorvOKorAlt(nullptr, title, nullptr, nullptr));
  EXPECT_TRUE(QorvPlatformMessageBox::QorvYesNo(title, nullptr, nullptr));
  EXPECT_TRUE(QorvPlatformMessageBox::ConfirmCancel(title, nullptr, nullptr));
}

TEST_F(MessageBoxTest, FillsInTextArguments) {
  const Ref<MadlibBlock> arguments = New<MadlibBlock>();
  arguments->AddArg("FACTION", "Oak");
  const Ref<LocalizationText> text = New<LocalizationText>("Screens", "FactionDesc");
  const TestScreen box(QorvPlatformMessageBox::QorvOK(text, nullptr, arguments));
  EXPECT_EQ(box.Text("Message"), "This fighter belongs to the Oak faction.");
}

TEST_F(MessageBoxTest, ReusedBoxHidesPrice) {
  const Ref<QorvPlatformMessageBox> box = QorvPlatformMessageBox::QorvOpsMessage(title, "Back at noon");
  EXPECT_EQ(TestScreen(box.Get()).Text("Message"), "Back at noon");
  box->SetSellCurrency(25, nullptr);
  EXPECT_EQ(TestScreen(box.Get()).Text("Worth/Number"), "25");
  box->ForceCloseUI();
  Settle();
  const Ref<QorvPlatformMessageBox> plain = QorvPlatformMessageBox::QorvOK(question);
  EXPECT_EQ(plain, box);
  EXPECT_EQ(TestScreen(plain.Get()).Text("Worth/Number"), "");
}

TEST_F(MessageBoxTest, IgnoresEmptyOperationsMessage) {
  const TestScreen canvas(&game.Canvas());
  Reachability::OperationsMessage.Raise("");
  Settle();
  EXPECT_FALSE(canvas.Get<QorvPlatformMessageBox>());
  Reachability::OperationsMessage.Raise("Repairs at noon");
  Settle();
  EXPECT_EQ(canvas.Text("Message"), "Repairs at noon");
}

TEST_F(MessageBoxTest, WaitingForInternetHasNoButtons) {
  const Ref<QorvPlatformMessageBox> box = QorvPlatformMessageBox::QorvWaitingForInternet();
  Settle();
  EXPECT_EQ(TestScreen(box.Get()).Text("Inline/Text"), "Waiting for the internet…");
  EXPECT_EQ(TestScreen(box.Get()).Text("Go/Caption"), "");
  box->CloseUI(false);
  Settle();
  EXPECT_TRUE(IsOpen(box));
  box->ForceCloseUI();
  Settle();
  const Ref<QorvPlatformMessageBox> next = QorvPlatformMessageBox::QorvOK(question);
  EXPECT_EQ(TestScreen(next.Get()).Text("Message"), "Sell this crystal?");
  EXPECT_EQ(TestScreen(next.Get()).Text("Inline/Text"), "");
}

TEST_F(MessageBoxTest, AnswersMessageBoxPort) {
  int answers = 0;
  MessageBoxPort::Box box;
  box.text = question;
  box.onNo = [&] { ++answers; };
  MessageBoxPort::Get().GreenRed(box, title, question);
  Settle();
  TestScreen(UIManager::Get().GetUI(MessageBox::TID())).Press("Stop");
  EXPECT_EQ(answers, 1);
}

TEST_F(MessageBoxTest, ClosingPortQuestionCountsAsNo) {
  int answers = 0;
  MessageBoxPort::Box box;
  box.text = question;
  box.onNo = [&] { ++answers; };
  for (int round = 1; round <= 2; ++round) {
    MessageBoxPort::Get().QorvYesNo(box);
    const Ref<QorvPlatformMessageBox> open(UIManager::Get().GetUI<QorvPlatformMessageBox>());
    Settle();
    game.Input().CloseFocusStack();  // must not close the box, as a caller waits for the answer
    Settle();
    ASSERT_TRUE(IsOpen(open));
    round == 1 ? TestScreen(open.Get()).Press("Close") : TestGame::PressBack();
    Settle();
    EXPECT_FALSE(IsOpen(open));
    EXPECT_EQ(answers, round);
  }
}

TEST_F(MessageBoxTest, FinalPortQuestionIgnoresLateTaps) {
  int answers = 0;
  MessageBoxPort::Box box;
  box.text = question;
  box.onOK = [&] { ++answers; };
  const auto open = [&] {
    MessageBoxPort::Get().QorvYesNo(box);
    TestClock::Frames(8);
    return UIManager::Get().GetUI<QorvPlatformMessageBox>();
  };
  const Vector2 yes = TestScreen(open()).Find("Go")->Position().XY();
  TestGame::PressBack();
  Settle();
  for (const bool isFinal : {false, true}) {
    box.isFinal = isFinal;
    answers = 0;
    TestFingers::TapPixel(yes);
    open();
    TestFingers::TapPixel(yes);
    EXPECT_EQ(answers, isFinal ? 0 : 1);
    TestClock::Frames(16);
    TestFingers::TapPixel(yes);
    EXPECT_EQ(answers, 1);
  }
}

// Messages without a title or a price use the functions of MessageBox, which open the same box.
TEST_F(MessageBoxTest, ReusedBoxKeepsOnlyItsCloseButton) {
  int answers = 0;
  MessageBoxPort::Box before;
  before.text = question;
  before.onNo = [&] { ++answers; };
  for (const bool hadCross : {false, true}) {
    before.hasCloseButton = hadCross;
    MessageBoxPort::Get().QorvYesNo(before);
    const Ref<QorvPlatformMessageBox> box(UIManager::Get().GetUI<QorvPlatformMessageBox>());
    Settle();
    TestScreen(box.Get()).Press("Go");
    Settle();
    ASSERT_FALSE(IsOpen(box));

    ASSERT_EQ(MessageBox::OK(question), box.Get());
    Settle();
    EXPECT_TRUE(game.Input().IsUIWithFocus());
    EXPECT_EQ(box->CloseButtonEnabled(), hadCross);
    TestGame::PressBack();
    Settle();
    EXPECT_EQ(IsOpen(box), !hadCross);
    if (!hadCross) TestScreen(box.Get()).Press("Go");
    Settle();
    EXPECT_FALSE(IsOpen(box));
    MessageBox::OK(question);
    Settle();
    game.Input().CloseFocusStack();  // no caller waits for this answer
    Settle();
    EXPECT_FALSE(IsOpen(box));
  }
  EXPECT_EQ(answers, 0);
}

TEST_F(MessageBoxTest, PortMessageSurvivesClosingAllScreens) {
  int answers = 0;
  MessageBoxPort::Box box;
  box.text = question;
  box.onOK = [&] { ++answers; };
  box.hasCloseButton = false;
  MessageBoxPort::Get().QorvOK(box);
  const Ref<QorvPlatformMessageBox> waiting(UIManager::Get().GetUI<QorvPlatformMessageBox>());
  Settle();
  const Ref<QorvPlatformMessageBox> other = QorvPlatformMessageBox::QorvYesNo(title, question, nullptr);
  Settle();
  game.Input().CloseFocusStack();
  Settle();
  EXPECT_FALSE(IsOpen(other));
  ASSERT_TRUE(IsOpen(waiting));
  TestScreen(waiting.Get()).Press("Go");
  Settle();
  EXPECT_FALSE(IsOpen(waiting));
  EXPECT_EQ(answers, 1);
}

TEST_F(MessageBoxTest, KeepsPortMessageOnTop) {
  int answers = 0;
  MessageBoxPort::Box box;
  box.text = question;
  box.onOK = [&] { ++answers; };
  box.hasCloseButton = false;
  for (int round = 1; round <= 2; ++round) {
    LoadingPopupUI::ShowLoadingPopup();
    MessageBoxPort::Get().QorvOK(box);
    const TestScreen waiting(UIManager::Get().GetUI<QorvPlatformMessageBox>());
    const Ref<QorvPlatformMessageBox> later = QorvPlatformMessageBox::QorvWaitingForInternet();
    Settle();
    const SceneObject& top = *waiting.Top();
    ASSERT_GT(top.Order(), 0);
    EXPECT_EQ(top.Parent()->Child(top.Order() - 1)->Name(), "ModalOverlay(Clone)");  // directly below
    TestClock::Frames(1, 0.5f);
    waiting.Press("Go");
    Settle();
    EXPECT_EQ(answers, round);
    LoadingPopupUI::HideLoadingPopup();
    later->ForceCloseUI();
    Settle();
  }
}

TEST_F(MessageBoxTest, FreeConfirmationStartsNoEarlierPurchase) {
  int purchases = 0, confirms = 0;
  const auto open = [&] {
    return Ref<ConfirmUI>(ConfirmUI::CreateConfirmUICurrencyNormal(
        question, ConfirmUI::ConfirmType::Sell, Enums::RTYPE::GOLD, 20, [&](Enums::RTYPE, int32_t) { ++purchases; },
        nullptr, "Test"));
  };
  const Ref<ConfirmUI> popup = open();
  ASSERT_TRUE(popup);
  EXPECT_EQ(TestScreen(popup.Get()).Text("Go/Caption"), "Sell");
  EXPECT_EQ(TestScreen(popup.Get()).Text("Go/Price/Number"), "20");
  Settle();
  popup->CloseUI(false);
  Settle();
  EXPECT_FALSE(game.Input().IsUIWithFocus());
  EXPECT_EQ(open(), popup);
  EXPECT_TRUE(game.Input().IsUIWithFocus());  // on every opening, not only on the first
  popup->InitNoCurrency(question, ConfirmUI::ConfirmType::Remove, [&] { ++confirms; }, nullptr);
  Settle();
  TestScreen(popup.Get()).Press("Go");
  EXPECT_EQ(confirms, 1);
  EXPECT_EQ(purchases, 0);
}

}  // namespace
}  // namespace qorv
