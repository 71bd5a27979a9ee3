#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <span>

#include "analytics/events/QorvLoadTimeHelper.h"
#include "app/DesktopNotifications.h"
#include "app/Options.h"
#include "assets/AssetFactory.h"
#include "assets/startup/UIPatching.h"
#include "client/start/StartupClient.h"
#include "engine/content/Content.h"
#include "engine/device/CrashLog.h"
#include "engine/device/Device.h"
#include "engine/device/DeviceLog.h"
#include "engine/frame/FrameLoop.h"
#include "engine/net/Url.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/sound/SoundDevice.h"
#include "engine/window/Window.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Types.h"
#include "net/ClientConfig.h"
#include "net/ports/MessageBoxPort.h"
#include "services/login/LoginManager.h"
#include "ui/login/ConsentStart.h"

namespace qorv {

namespace {

void QuitOnSignals() {
  const auto quit = [](int) { FrameLoop::Quit(); };
  std::signal(SIGINT, quit);
  std::signal(SIGTERM, quit);
  if (std::signal(SIGHUP, quit) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // started with nohup
}

FolderPaths FoldersFor(const Options& a_options) {
  FolderPaths paths = Folders::OfUser();
  if (!a_options.data.empty()) {
    paths.files = a_options.data + "/files";
    paths.cache = a_options.data + "/cache";
  }
  paths.data = a_options.content + "/data";
  return paths;
}

// Players start a release from any folder, and its content is beside the program.
std::string DefaultContent() {
  const std::string shipped = Folders::OfUser().application + "/content";
  return Files::Exists(shipped) ? shipped : "content";
}

// Locks the program's files. Two running programs would write the same records, and would send the same changes of
// currencies to the server. The lock ends with the process.
// If the lock file did not exist yet, this is a new installation.
bool ClaimFiles() {
  const std::string path = Folders::Files() + "/InUse";
  int file = ::open(path.c_str(), O_CREAT | O_EXCL | O_RDWR | O_CLOEXEC, 0600);
  LoginManager::SetNewInstall(file >= 0);
  if (file < 0) file = ::open(path.c_str(), O_RDWR | O_CLOEXEC);
  return file < 0 || ::flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// The game's scene, or the scene that first downloads the content if the configuration contains its address.
const char* FirstScene() {
  const Ref<ClientConfig> config = ClientConfig::Instance();
  const bool downloads = config->IsInitialized() && !config->Get(AssetFactory::BUNDLE_URL_KEY).empty();
  return downloads ? UIPatching::PATCH_SCENE_NAME : "MainMenu";
}

// Players who have not started the game in a terminal see a message box. Scripts must not wait for one.
void ReportFailedStart(const Options& a_options, const std::string& a_reason) {
  std::fprintf(stderr, "qorv: %s\n", a_reason.c_str());
  const bool isScript = a_options.headless || a_options.frames >= 0;
  if (!isScript && !::isatty(STDERR_FILENO)) Window::ShowError("Qorv cannot start", a_reason);
}

bool s_hasFailed = false;  // returned as exit code 1

// Returns false if the game cannot be drawn. Without a display, it runs without a window.
bool OpenWindow(const Options& a_options) {
  Display::SetSize(a_options.width, a_options.height);
  if (a_options.headless) {
    if (!a_options.screenshot.empty()) std::fprintf(stderr, "Nothing is drawn without a window: no screenshot.\n");
    return true;
  }
  std::string fault;
  const auto open = [&](bool a_hidden) {
    return Window::Open(a_options.width, a_options.height, "Qorv", a_hidden, fault, a_options.fitsDisplay);
  };
  // A screenshot only needs a hidden window.
  if (open(false)) {
    DesktopNotifications::Open();
  } else if (a_options.screenshot.empty() || !open(true)) {
    if (fault != Window::c_noDisplay) {
      return ReportFailedStart(a_options, "cannot open a window with OpenGL 3.3: " + fault), false;
    }
    std::fprintf(stderr, "Running without a window: %s\n", fault.c_str());
  }
  SoundDevice::Open();
  if (!a_options.screenshot.empty()) {
    FrameLoop::Register(
        FrameLoop::Phase::Closing,
        [file = a_options.screenshot] {
          if (Window::Screenshot(file)) return;
          std::fprintf(stderr, "The screenshot could not be written to %s.\n", file.c_str());
          s_hasFailed = true;
        },
        -1);
  }
  return true;
}

void ShowFailedLink(const std::string& a_address) {
  const auto arguments = New<MadlibBlock>();
  // Invitations by email or text message are shown as plain text.
  arguments->AddArg("TEXT", a_address.starts_with("http") ? a_address : UnescapeUrl(a_address));
  MessageBoxPort::Get().ShowMessage(New<LocalizationText>("Options", "LinkFailed"), arguments);
}

void ShowMissingStorePage() {
  MessageBoxPort::Get().ShowMessage(New<LocalizationText>("Options", "StorePageMissing"));
}

int RunProgram(std::span<const char* const> a_arguments) {
  std::string error;
  std::optional<Options> options = Options::Parse(a_arguments.subspan(1), error);
  if (!options) {
    std::fprintf(stderr, "qorv: %s\n", error.c_str());
    return 2;
  }
  if (options->help) {
    std::fputs(Options::Help(), stdout);
    return 0;
  }
  if (options->content.empty()) options->content = DefaultContent();
  CrashLog::Install();
  Types::DescribeAll();
  QuitOnSignals();
  // Sent if nobody reads the printed log any more. The browser would inherit SIG_IGN, but not a handler.
  std::signal(SIGPIPE, [](int) {});
  try {
    Folders::Set(FoldersFor(*options));
  } catch (const FileError& fault) {
    return ReportFailedStart(*options, fault.what()), 1;
  }
  if (!ClaimFiles()) {
    ReportFailedStart(*options, "The game is already running with the data in " + Folders::Files() +
                                    ". A second one needs its own folder: --data DIR");
    return 1;
  }
  Content::SetFolder(options->content);
  DeviceLog::Open(DeviceLog::PathIn(Folders::Files()));
  if (!OpenWindow(*options)) return 1;
  Device::OnLinkFailed.Add(nullptr, &ShowFailedLink);
  Device::OnStorePageMissing.Add(nullptr, &ShowMissingStorePage);
  StartupClient::Install();
  // Makes asset ids and the language available before the first scene, and creates the lists of singletons before any
  // worker thread uses them.
  AssetFactory::Instance();
  QorvLoadTimeHelper::Instance();  // starts measuring
  ConsentStart::LoadScene(options->scene.empty() ? FirstScene() : options->scene);
  FrameLoop::Run(options->frames);
  const bool isMissing = Scenes::ActiveName().empty();
  // A signal can end the program before the first frame, which loads the scene.
  if (isMissing && Clock::Frame() > 0) {
    ReportFailedStart(*options, "cannot find the first scene in the folder " + options->content);
  }
  return s_hasFailed || isMissing ? 1 : 0;
}

}  // namespace

}  // namespace qorv

int main(int a_count, char** a_arguments) {
  return qorv::RunProgram(std::span(a_arguments, a_count));
}
