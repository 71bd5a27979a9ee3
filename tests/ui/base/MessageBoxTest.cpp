#include "ui/base/QorvPlatformMessageBox.h"

#include <gmock/gmock.h>

#include "client/input/InputManager.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ports/MessageBoxPort.h"
#include "ui/base/ClientScene.h"
#include "ui/base/ConfirmUI.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"

namespace qorv {
namespace {

constexpr const char* c_go = "Window/Buttons/Go";
constexpr const char* c_stop = "Window/Buttons/Stop";

struct MessageBoxTest : testing::Test {
  static bool IsOpen(const Ref<QorvPlatformMessageBox>& a_box) { return a_box && a_box->Owner().Shown(); }
  static void Settle() { TestClock::Frames(8); }  // opening and closing are through

  ClientScene scene;
  Ref<LocalizationText> title = New<LocalizationText>("Screens", "NeedMoreGoldTitle");
  Ref<LocalizationText> question = New<LocalizationText>("Screens", "SellCrystal");
};

TEST_F(MessageBoxTest, AnAnswerMayAskTheNextQuestion) {
  Ref<QorvPlatformMessageBox> next;
  int oks = 0;
  const Ref<QorvPlatformMessageBox> first = QorvPlatformMessageBox::QorvYesNo(
      title, question, [&] { next = QorvPlatformMessageBox::QorvOK(question, [&] { ++oks; }); });
  ASSERT_TRUE(first);
  Settle();
  EXPECT_EQ(ClientScene::Text(*first, "Window/Title"), "Not enough gold");
  EXPECT_EQ(ClientScene::Text(*first, "Window/Scroll/Message"), "Sell this crystal?");
  EXPECT_EQ(ClientScene::Text(*first, "Window/Buttons/Stop/Caption"), "No");
  ClientScene::Press(*first, c_go);
  Settle();
  EXPECT_NE(first, next);
  EXPECT_FALSE(IsOpen(first));
  ASSERT_TRUE(IsOpen(next));
  EXPECT_EQ(ClientScene::Text(*next, "Window/Title"), "");
  scene.input->UIWithFocus()->CloseUI(false);  // the back key
  Settle();
  EXPECT_FALSE(IsOpen(next));
  EXPECT_EQ(oks, 0);
  EXPECT_FALSE(scene.input->IsUIWithFocus());
}

TEST_F(MessageBoxTest, ABoxThatBlocksStaysAlsoWhenItServedAnother) {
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

TEST_F(MessageBoxTest, WithoutAMessageSomeOpenNothing) {
  const Ref<LocalizationText> none;
  EXPECT_FALSE(QorvPlatformMessageBox::QorvOK(title, none));
  EXPECT_FALSE(QorvPlatformMessageBox::QorvInfo(nullptr));
  EXPECT_FALSE(QorvPlatformMessageBox::SingleButtonDialog(title, nullptr, title));
  EXPECT_FALSE(QorvPlatformMessageBox::QorvOKorAlt(nullptr, title, nullptr, nullptr));
  EXPECT_TRUE(QorvPlatformMessageBox::QorvYesNo(title, nullptr, nullptr));
  EXPECT_TRUE(QorvPlatformMessageBox::ConfirmCancel(title, nullptr, nullptr));
}

TEST_F(MessageBoxTest, TextsTakeTheirArguments) {
  const Ref<MadlibBlock> arguments = New<MadlibBlock>();
  const Ref<QorvPlatformMessageBox> box = QorvPlatformMessageBox::QorvOpsMessage(title, "Back at noon");
  EXPECT_EQ(ClientScene::Text(*box, "Window/Scroll/Message"), "Back at noon");
  box->SetSellCurrency(25, nullptr);
  EXPECT_EQ(ClientScene::Text(*box, "Window/Worth/Number"), "25");
  box->ForceCloseUI();
  Settle();
  const Ref<QorvPlatformMessageBox> plain = QorvPlatformMessageBox::QorvOK(question);
  EXPECT_EQ(plain, box);
  EXPECT_EQ(ClientScene::Text(*plain, "Window/Worth/Number"), "");
}

TEST_F(MessageBoxTest, WaitingForTheInternetHasNoButtons) {
  const Ref<QorvPlatformMessageBox> box = QorvPlatformMessageBox::QorvWaitingForInternet();
  Settle();
  EXPECT_EQ(ClientScene::Text(*box, "Window/Inline/WaitingForInternet(Clone)/Text"), "Waiting for the internet ...");
  EXPECT_EQ(ClientScene::Text(*box, "Window/Buttons/Go/Caption"), "");
  box->CloseUI(false);
  Settle();
  EXPECT_TRUE(IsOpen(box));
  box->ForceCloseUI();
  Settle();
  const Ref<QorvPlatformMessageBox> next = QorvPlatformMessageBox::QorvOK(question);
  EXPECT_EQ(ClientScene::Text(*next, "Window/Scroll/Message"), "Sell this crystal?");
  EXPECT_EQ(ClientScene::Text(*next, "Window/Inline/WaitingForInternet(Clone)/Text"), "");
}

TEST_F(MessageBoxTest, InnerCodeGetsTheSameBoxes) {
  int answers = 0;
  MessageBoxPort::Box box;
  box.text = question;
  box.onNo = [&] { ++answers; };
  MessageBoxPort::Installed().GreenRed(box, title, question);
  Settle();
  ClientScene::Press(*UIManager::Instance()->GetUI(MessageBox::TID()), c_stop);
  EXPECT_EQ(answers, 1);
}

TEST_F(MessageBoxTest, AFreeConfirmationStartsNoOlderPurchase) {
  int purchases = 0, confirms = 0;
  const auto open = [&] {
    return Ref<ConfirmUI>(ConfirmUI::CreateConfirmUICurrencyNormal(
        question, ConfirmUI::ConfirmType::Sell, Enums::RTYPE::GOLD, 20, [&](Enums::RTYPE, int32_t) { ++purchases; },
        nullptr, "Test"));
  };
  const Ref<ConfirmUI> popup = open();
  ASSERT_TRUE(popup);
  EXPECT_EQ(ClientScene::Text(*popup, "Window/Buttons/Go/Caption"), "Sell");
  EXPECT_EQ(ClientScene::Text(*popup, "Window/Buttons/Go/Price/Number"), "20");
  Settle();
  popup->CloseUI(false);
  Settle();
  EXPECT_FALSE(scene.input->IsUIWithFocus());
  EXPECT_EQ(open(), popup);
  EXPECT_TRUE(scene.input->IsUIWithFocus());  // each time that it opens
  popup->InitNoCurrency(
      question, ConfirmUI::ConfirmType::Remove, [&] { ++confirms; }, nullptr);
  Settle();
  ClientScene::Press(*popup, c_go);
  EXPECT_EQ(confirms, 1);
  EXPECT_EQ(purchases, 0);
}

}  // namespace
}  // namespace qorv
