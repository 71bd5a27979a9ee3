/*
 * Checks the bridge through which the game calls plug-in objects by the names of classes, methods
 * and fields. Described C++ doubles are installed under a class name and called through
 * NativeObject, which passes arguments, results and errors. Answers come back through a listener
 * made of named functions, or as calls to a component of a scene object with a fixed name. The
 * notification tests let the clock decide when answers arrive and notices fall due.
 */
#include "engine/device/NativeBridge.h"

#include <gtest/gtest.h>

#include <thread>

#include "driver/TestClock.h"
#include "engine/device/Device.h"
#include "engine/device/NativeStandIns.h"
#include "engine/frame/FrameLoop.h"
#include "engine/frame/MainThread.h"
#include "engine/ports/NotificationPort.h"
#include "engine/scene/SceneObject.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"

namespace qorv {

// Stand-ins for other plug-ins, with described methods and fields.
class PictureDouble : public Object {
  QORV_TYPE(PictureDouble, Object)
 public:
  int32_t m_width = 4;
  // The zero byte and 0xFF show whether bytes pass unchanged. The length 2 is needed because the
  // string would otherwise end at the zero.
  std::string m_buffer = std::string("\0\xFF", 2);
};
// Get looks fields up by the names given here, so "Width" reads m_width.
QORV_DESCRIBE(PictureDouble) {
  type.Add("Width", &Self::m_width);
  type.Add("Buffer", &Self::m_buffer);
}

class LoginDouble : public Object {
  QORV_TYPE(LoginDouble, Object)
 public:
  Ref<Object> Instance() { return this; }
  // Index 0 gives an object and any other index null, which reaches the caller as an empty
  // NativeObject.
  Ref<Object> Friend(int32_t a_index) { return a_index == 0 ? New<PictureDouble>() : nullptr; }
  std::string Join(const std::vector<std::string>& a_names, bool a_loud, int64_t a_number) {
    std::string text;
    for (const std::string& name : a_names) text += name;
    return text + (a_loud ? "!" : ".") + std::to_string(a_number);
  }
  // Must be called before Authenticate, which uses the listener kept here.
  void Setup(const Ref<Object>& a_listener) { m_listener = a_listener; }
  void Authenticate() {
    // Calls the listener from another thread, with its own copy of the reference. Because of the
    // join, the listener has returned when Authenticate returns.
    std::thread([listener = m_listener] { listener.Call("Authenticated", true, "id"); }).join();
  }
  void Fail() { throw std::runtime_error("the plug-in failed"); }

  NativeObject m_listener;
};
QORV_DESCRIBE(LoginDouble) {
  QORV_METHODS(Instance, Friend, Join, Setup, Authenticate, Fail);
}

// Receives the replies of the plug-ins.
class ReplyLog : public Component {
  QORV_TYPE(ReplyLog, Component)
 public:
  void PushNotificationRegistered(const std::string& a_token) { m_lines.push_back("registered " + a_token); }
  void PushNotificationUnregistered(const std::string& a_token) { m_lines.push_back("unregistered " + a_token); }
  void HandleNotification(const std::string& a_json) { m_lines.push_back(a_json); }

  std::vector<std::string> m_lines;
};
QORV_DESCRIBE(ReplyLog) {
  QORV_METHODS(PushNotificationRegistered, PushNotificationUnregistered, HandleNotification);
}

namespace {

TEST(NativeBridge, PassesArgumentsAndResults) {
  // The class is looked up at each call and not here: the same object throws before Install and
  // works after it.
  NativeObject login = NativeBridge::Class("com.example.Login");
  EXPECT_THROW(login.Call("Instance"), NativeError) << "nothing is installed yet";
  NativeBridge::Install("com.example.Login", New<LoginDouble>());
  NativeObject plugin = login.Call<NativeObject>("Instance");
  // 1 << 40 is 1099511627776, which does not fit into 32 bits, so a shortened argument would
  // change the text.
  EXPECT_EQ(plugin.Call<std::string>("Join", std::vector<std::string>{"a", "b"}, true, int64_t{1} << 40),
            "ab!1099511627776");
  NativeObject picture = plugin.Call<NativeObject>("Friend", 0);
  EXPECT_EQ(picture.Get<int>("Width"), 4);
  EXPECT_EQ(picture.Get<std::string>("Buffer"), std::string("\0\xFF", 2));
  EXPECT_FALSE(plugin.Call<NativeObject>("Friend", 1));
  // An empty object, an unknown method, a missing argument and an unknown field are each reported
  // as NativeError.
  EXPECT_THROW(NativeObject().Call("Friend", 1), NativeError);
  EXPECT_THROW(plugin.Call("Nothing"), NativeError);
  EXPECT_THROW(plugin.Call("Friend"), NativeError);
  EXPECT_THROW(picture.Get<int>("Height"), NativeError);
}

// The frame is the only one open inside the block, so the count is 1 there. The exception of the
// plug-in passes through the block, and the destructor of the frame must bring the count back to 0
// on the way.
TEST(NativeBridge, ReleasesFrameAfterException) {
  NativeBridge::Install("com.example.Login", New<LoginDouble>());
  EXPECT_THROW(
      {
        NativeFrame frame(2);
        EXPECT_EQ(NativeFrame::Open(), 1);
        NativeBridge::Class("com.example.Login").Call("Fail");
      },
      std::runtime_error);
  EXPECT_EQ(NativeFrame::Open(), 0);
}

TEST(NativeBridge, DeliversPluginCallbacksInNextFrame) {
  NativeBridge::Install("com.example.Login", New<LoginDouble>());
  NativeObject login = NativeBridge::Class("com.example.Login");
  std::string answer;
  bool onMainThread = true;
  // Runs on the thread of the plug-in. It notes which thread that is and leaves the change of the
  // answer to the main thread.
  auto listen = [&](bool a_fine, std::string a_id) {
    onMainThread = MainThread::IsCurrent();
    // The flag and the id are copied, because the parameters no longer exist when the posted
    // function runs.
    MainThread::Post([&answer, a_fine, a_id] { answer = a_fine ? a_id : "no"; });
  };
  login.Call("Setup", NativeBridge::Listener("com.example.Listener", {{"Authenticated", listen}}));
  login.Call("Authenticate");
  EXPECT_FALSE(onMainThread);
  // The listener has already run, but its posted function waits for the next frame.
  EXPECT_EQ(answer, "");
  FrameLoop::Step(0.01f);
  EXPECT_EQ(answer, "id");
}

// The log uses the bridge until the process ends. AddressSanitizer reports errors in this test.
TEST(NativeBridge, WorksDuringStaticDestruction) {
  struct LastWords {
    ~LastWords() { NativeBridge::Class("com.Felderwyn.player.AndroidLogger").Call("LogDebug", "Test", "the end"); }
  };
  // A local static is destroyed at the end of the process, so its destructor calls the bridge
  // after main has returned. It is constructed before the call below, so local statics first made
  // by that call are destroyed before it.
  static LastWords words;
  EXPECT_NE(NativeBridge::Class("com.Felderwyn.player.OS").Call<std::string>("GetOSDeviceName"), "");
}

TEST(NativeBridge, SchedulesShowsAndOpensNotifications) {
  TestClock clock;
  // The plug-in sends its replies to the scene object of this name, so the log must be attached to
  // it.
  ReplyLog* log = SceneObject::New("QVClientPN")->Add<ReplyLog>();
  NativeObject plugin =
      NativeBridge::Class("com.Felderwyn.pushnotification.PushNotification").Call<NativeObject>("getInstance");
  NotificationStandIn& device = NotificationStandIn::Instance();
  plugin.Call("OnResume");
  plugin.Call("Start", "appId");
  EXPECT_TRUE(log->m_lines.empty()) << "answers come later";
  clock.Frames(1);
  EXPECT_EQ(log->m_lines, std::vector<std::string>{"registered desktop"});

  // The arguments are title, text, delay in seconds, id and additional data.
  plugin.Call("ScheduleLocalNotification", "Title", "A \"text\"", 60, 1, "qorv://shop");
  plugin.Call("ScheduleLocalNotification", "Old", "", 60, 2, "");
  // The id 2 is used again, so this notice replaces "Old". With 3 cancelled, the notices 1 and 2
  // remain.
  plugin.Call("ScheduleLocalNotification", "New", "", 5, 2, "");
  plugin.Call("ScheduleLocalNotification", "Never", "", 5, 3, "");
  plugin.Call("CancelLocalNotification", 3);
  ASSERT_EQ(device.Notices().size(), 2u);
  // Ten seconds are more than the delay of 5 and less than that of 60, so only "New" is shown.
  clock.Frames(1, 10);
  clock.Frames(1);
  EXPECT_FALSE(device.Notices()[0].shown);
  EXPECT_TRUE(device.Notices()[1].shown);
  EXPECT_EQ(device.Notices()[1].title, "New");

  // Notice 1 can be opened although it has not been shown yet. Notice 3 was cancelled, so there is
  // nothing to open.
  EXPECT_TRUE(device.Open(1));
  EXPECT_TRUE(device.Open(2));
  EXPECT_FALSE(device.Open(3));
  plugin.Call("Stop");
  clock.Frames(1);
  // Quotes in the text are escaped, and empty additional data is left out of the JSON.
  EXPECT_EQ(log->m_lines, (std::vector<std::string>{
                              "registered desktop",
                              R"({"message":"A \"text\"","title":"Title","additionalData":"qorv://shop"})",
                              R"({"message":"","title":"New"})",
                              "unregistered desktop",
                          }));
}

TEST(NativeBridge, ShowsDueNotificationsOnDesktop) {
  // Keeps the visible notices by id, and the click function of the latest one, so that the test
  // can act as the player.
  struct Desktop : NotificationPort {
    void Show(int32_t a_id, const std::string& a_title, const std::string& a_text,
              std::function<void()> a_onClicked) override {
      shown[a_id] = a_title + ": " + a_text;
      click = a_onClicked;
    }
    void Remove(int32_t a_id) override { shown.erase(a_id); }
    std::map<int32_t, std::string> shown;
    std::function<void()> click;
  } desktop;
  // Declared after the port, so it is destroyed before the port it refers to.
  const NotificationPort::Installation installed(desktop);
  TestClock clock;
  ReplyLog* log = SceneObject::New("QVClientPN")->Add<ReplyLog>();
  NativeObject plugin =
      NativeBridge::Class("com.Felderwyn.pushnotification.PushNotification").Call<NativeObject>("getInstance");
  plugin.Call("Start", "appId");
  plugin.Call("ScheduleLocalNotification", "Safe", "It is open.", 5, 1, "safe");
  plugin.Call("ScheduleLocalNotification", "Later", "", 60, 2, "");
  // After 20 seconds the notice with a delay of 5 is due, the one with 60 is not.
  clock.Frames(2, 10);
  EXPECT_EQ(desktop.shown, (std::map<int32_t, std::string>{{1, "Safe: It is open."}}));
  // A click must both send the reply and remove the notice.
  desktop.click();
  clock.Frames(1);
  EXPECT_EQ(log->m_lines.back(), R"({"message":"It is open.","title":"Safe","additionalData":"safe"})");
  EXPECT_TRUE(desktop.shown.empty());

  // The program sleeps while it is minimized.
  FrameLoop::Register(FrameLoop::Phase::Asleep, [&, sleeps = 0]() mutable {
    clock.Pass(30);
    if (++sleeps == 4) FrameLoop::Quit();
  });
  FrameLoop::SetPaused(true);
  // About 20 seconds have passed since the notice was scheduled. These 6 and one sleep of 30 make
  // 56, and a second sleep makes 86, so the delay of 60 ends while the program sleeps. The notice
  // must be shown before the fourth sleep quits the loop.
  clock.Pass(6);
  FrameLoop::Run();
  EXPECT_EQ(desktop.shown.count(2), 1U);
}

TEST(NativeBridge, StandInsReturnDeviceFacts) {
  NativeObject os = NativeBridge::Class("com.Felderwyn.player.OS");
  Device::Facts().deviceId = "device";
  Device::Facts().kindle = true;
  EXPECT_EQ(os.Call<std::string>("GetOSDeviceId", "Hardened"), "device");
  EXPECT_EQ(os.Call<std::string>("GetOSDeviceName"), Device::Facts().name);
  EXPECT_TRUE(os.Call<bool>("IsKindle"));
  EXPECT_EQ(os.Call<std::string>("GetInternalFilesDirectory"), Folders::Files());
  EXPECT_GT(os.Call<int64_t>("GetFreeStorageBytes", Folders::Files()), 0);
  Files::Replace(Folders::Files() + "/x.bin", "12345");
  // The name is relative to the folder for files, where the line above wrote five bytes. A missing
  // file has size 0 and is no error.
  EXPECT_EQ(os.Call<int64_t>("GetOSFileSize", "x.bin"), 5);
  EXPECT_EQ(os.Call<int64_t>("GetOSFileSize", "none"), 0);
  os.Call("OpenAppStore", "com.example");
  EXPECT_EQ(Device::Actions().back(), (DeviceAction{DeviceAction::OpenStorePage, "com.example"}));

  Device::Facts().advertisingId = "ad";
  NativeObject activity =
      NativeBridge::Class("com.Felderwyn.player.FelderwynActivity").Call<NativeObject>("getCurrentActivity");
  EXPECT_EQ(activity.Call<std::string>("GetAdvertisingId"), "ad");
  // An advertising id alone does not mean that tracking is enabled.
  EXPECT_FALSE(activity.Call<bool>("IsAdTrackingEnabled"));
}

}  // namespace
}  // namespace qorv
