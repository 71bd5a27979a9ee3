// Shows trees of the content: screens inside the game, everything else alone.
#include <algorithm>
#include <charconv>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "assets/AssetFactory.h"
#include "driver/screens/ContactSheet.h"
#include "driver/screens/ScreenChecks.h"
#include "driver/screens/ScreenEvents.h"
#include "driver/screens/ScreenGame.h"
#include "engine/content/Content.h"
#include "engine/content/ContentFolder.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/window/Window.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Types.h"
#include "tools/show_tree/CinematicPreview.h"
#include "tools/show_tree/TreePreview.h"
#include "ui/army/ArsenalUI.h"

namespace qorv {

namespace {

// tools/show prints this text from the source file, because the program may not be built yet. Each line must be a
// string of its own, without quotation marks in it.
constexpr const char* c_help =
    "Usage: tools/show TREE... [options]\n"
    "  TREE             name (ArsenalUI), address (Looks/Buildings/TownHall) or file of a tree, a folder of trees,\n"
    "                   or the name of a cinematic (FortressIntro), which is played in its town\n"
    "  --player NAME    record of content/players for screens (default: Trained); none: no player, starts faster\n"
    "  --events HOURS   start all live events, with this many hours left; a negative number: ended so long ago\n"
    "  --press PATH     press a control of the screen; can be repeated\n"
    "  --set NAME       set or trigger a parameter of the animators; can be repeated\n"
    "  --size WxH       size of the display (default: 1136x640)\n"
    "  --turn DEGREES   angle of the camera around models (default: 135, as in the town)\n"
    "  --after SECONDS  wait before each picture (default: 1)\n"
    "  --long yes       make all texts half as long again\n"
    "  --picture FILE   save a PNG picture instead of opening a window; several screens are shown side by side\n"
    "  --content DIR    content folder (default: content)\n";

constexpr float c_step = 1.0f / 30;

struct Options {
  std::vector<std::string> trees;
  std::vector<std::string> parameters;
  std::vector<std::string> presses;
  std::string player = "Trained";
  std::optional<float> events;
  std::string picture;
  std::string content = "content";
  int width = 1136;
  int height = 640;
  float turn = 135;
  float after = 1;
  bool hasLongTexts = false;
};

template <class T>
bool ReadNumber(std::string_view a_text, T& a_number) {
  const char* end = a_text.data() + a_text.size();
  const auto [at, error] = std::from_chars(a_text.data(), end, a_number);
  return error == std::errc() && at == end;
}

// Returns false for an unknown option or an invalid value.
bool ParseOption(std::string_view a_name, const std::string& a_value, Options& a_options) {
  if (a_name == "--player") return a_options.player = a_value == "none" ? "" : a_value, true;
  if (a_name == "--events") return ReadNumber(a_value, a_options.events.emplace());
  if (a_name == "--press") return a_options.presses.push_back(a_value), true;
  if (a_name == "--set") return a_options.parameters.push_back(a_value), true;
  if (a_name == "--picture") return a_options.picture = a_value, true;
  if (a_name == "--content") return a_options.content = a_value, true;
  if (a_name == "--long") return a_options.hasLongTexts = a_value == "yes", true;
  if (a_name == "--turn") return ReadNumber(a_value, a_options.turn);
  if (a_name == "--after") return ReadNumber(a_value, a_options.after);
  const size_t cross = std::min(a_value.find('x'), a_value.size());
  return a_name == "--size" && ReadNumber(std::string_view(a_value).substr(0, cross), a_options.width) &&
         ReadNumber(std::string_view(a_value).substr(std::min(cross + 1, a_value.size())), a_options.height) &&
         std::min(a_options.width, a_options.height) > 0;
}

// Returns the trees that an argument refers to: the path of a file, such as
// "content/resources/Looks/Buildings/TownHall.tree", an address, such as "Looks/House", the name of a screen, or a
// folder.
std::vector<std::string> AddressesOf(std::string a_tree, const ContentFolder& a_folder) {
  for (const std::string folder : {"resources/", "bundles/"}) {
    const size_t at = a_tree.find(folder);
    if (at != a_tree.npos) a_tree.erase(0, at + folder.size());
  }
  while (a_tree.ends_with('/')) a_tree.pop_back();
  if (a_tree.ends_with(".tree")) a_tree.resize(a_tree.size() - 5);
  std::vector<std::string> found;
  for (const auto& [path, place] : a_folder.Files()) {
    if (!path.ends_with(".tree")) continue;
    std::string address = path.substr(0, path.size() - 5);
    if (address == a_tree) return {address};
    const bool isNamed = address.starts_with("UI/") && address.ends_with("/" + a_tree);
    if (isNamed || address.starts_with(a_tree + "/")) found.push_back(std::move(address));
  }
  return found.empty() ? std::vector{a_tree} : found;
}

std::filesystem::file_time_type LastWritten(const std::string& a_folder) {
  std::filesystem::file_time_type last{};
  std::error_code gone;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(a_folder, gone)) {
    last = std::max(last, entry.last_write_time(gone));
  }
  return last;
}

void OnContentChange(const std::string& a_content, std::function<void()> a_reload) {
  FrameLoop::Register(FrameLoop::Phase::Inbox, [=, last = LastWritten(a_content), next = 0.0]() mutable {
    if (Clock::Real() < next) return;
    next = Clock::Real() + 0.5;
    const auto written = LastWritten(a_content);
    if (written == last) return;
    last = written;
    Content::SetFolder(a_content);
    a_reload();
  });
}

void PassTime(float a_seconds) {
  for (float time = 0; time < a_seconds; time += c_step) FrameLoop::Step(c_step);
}

// --- Trees alone ---

int ShowAlone(const Options& a_options) {
  Content::SetFolder(a_options.content);
  AssetFactory::Instance();  // loads the texts of the current language
  TreePreview preview(a_options.trees, a_options.turn);
  bool succeeded = preview.Show();
  FrameLoop::Step(c_step);
  preview.SetParameters(a_options.parameters);
  if (a_options.picture.empty()) {
    OnContentChange(a_options.content, [&] {
      preview.Show();
      preview.SetParameters(a_options.parameters);
    });
    FrameLoop::Run();
    return 0;
  }
  PassTime(a_options.after);
  succeeded &= Window::Screenshot(a_options.picture);
  FrameLoop::Finish();
  return succeeded ? 0 : 1;
}

// --- Screens in the game ---

bool Open(ScreenGame& a_game, const Options& a_options, const std::string& a_tree, SeenScreen& a_screen) {
  a_screen = a_game.Open(a_tree);
  if (!a_screen.Top()) {
    std::fprintf(stderr, "Unknown screen %s\n", a_tree.c_str());
    return false;
  }
  if (ArsenalUI* arsenal = a_screen.Top()->Get<ArsenalUI>()) arsenal->SwitchToTroopManagement();  // otherwise empty
  PassTime(a_options.after);
  bool succeeded = true;
  for (const std::string& path : a_options.presses) {
    const std::string fault = a_screen.Press(path);
    if (!fault.empty()) std::fprintf(stderr, "%s: %s\n", a_tree.c_str(), fault.c_str());
    succeeded &= fault.empty();
    PassTime(a_options.after);
  }
  if (a_options.hasLongTexts && a_screen.Top()) LengthenTexts(*a_screen.Top());
  FrameLoop::Step(c_step);
  return succeeded;
}

// Shows the name of the screen, to identify it in a picture of many.
Label* MakeCaption() {
  SceneObject* canvas = SceneObject::New("Caption");
  canvas->Add<Canvas>()->SetOrder(10000);
  SceneObject* text = SceneObject::New("Text", canvas);
  Label* label = text->Add<Label>();
  label->SetSize(22);
  label->SetAlignment(Align::LowerLeft);
  text->Add<Outline>()->SetColor(Color::Black);
  text->Rect()->SetAnchors({0, 0}, {1, 1});
  text->Rect()->SetOffsets({6, 2}, {0, 0});
  return label;
}

int ShowInGame(const Options& a_options) {
  ScreenGame game(a_options.content, a_options.player);
  if (a_options.events && !a_options.player.empty()) ScreenEvents::StartAll(game.Player(), *a_options.events);
  TreePreview::MakeBackground(nullptr);
  SceneObject::Clone(*Content::Load<SceneObject>("Game/UIRenderTextureCamera"));  // draws models on screens
  SeenScreen screen(nullptr);
  bool succeeded = true;
  if (a_options.picture.empty()) {
    const auto openAll = [&] {
      for (const std::string& tree : a_options.trees) Open(game, a_options, tree, screen);
    };
    openAll();
    OnContentChange(a_options.content, [&] {
      DestroyNow(screen.Top());
      openAll();
    });
    FrameLoop::Run();
    return 0;
  }
  ContactSheet sheet;
  Label* caption = a_options.trees.size() > 1 ? MakeCaption() : nullptr;
  for (const std::string& tree : a_options.trees) {
    if (caption) caption->SetText(tree);
    succeeded &= Open(game, a_options, tree, screen);
    if (screen.Top()) {
      for (const std::string& fault : FindLayoutFaults(*screen.Top())) {
        std::fprintf(stderr, "%s: %s\n", tree.c_str(), fault.c_str());
      }
    }
    if (!caption) {
      succeeded &= Window::Screenshot(a_options.picture);
      break;
    }
    sheet.Add(Window::Screenshot());
    DestroyNow(screen.Top());
    FrameLoop::Step(c_step);
  }
  if (caption) Files::Replace(a_options.picture, PictureFile::WritePng(sheet.Make()));
  FrameLoop::Finish();
  return succeeded ? 0 : 1;
}

// --- Cinematics ---

int PlayCinematic(const Options& a_options) {
  ScreenGame game(a_options.content, a_options.player);
  CinematicPreview cinematic;
  if (!cinematic.Load(game, a_options.trees.front())) {
    std::fprintf(stderr, "Cannot load the town of the cinematic %s\n", a_options.trees.front().c_str());
    return 1;
  }
  cinematic.Play();
  if (a_options.picture.empty()) {
    OnContentChange(a_options.content, [&] { cinematic.Play(); });
    FrameLoop::Run();
    return 0;
  }
  constexpr int c_mostPictures = 40;
  ContactSheet sheet;
  for (int i = 0; i < c_mostPictures && cinematic.IsPlaying(); ++i) {
    PassTime(a_options.after);
    sheet.Add(Window::Screenshot());
    CinematicPreview::CloseSpeech();
  }
  Files::Replace(a_options.picture, PictureFile::WritePng(sheet.Make()));
  FrameLoop::Finish();
  return 0;
}

int Run(Options a_options) {
  Types::DescribeAll();
  FolderPaths paths = Folders::OfUser();
  paths.files += "/show";  // separate from the files of the real game
  paths.data = a_options.content + "/data";
  Folders::Set(paths);
  const ContentFolder folder(a_options.content);
  const std::optional<std::string> cinematic = CinematicPreview::AddressOf(a_options.trees.front(), a_options.content);
  std::vector<std::string> trees;
  for (const std::string& tree : a_options.trees) {
    for (std::string& address : AddressesOf(tree, folder)) trees.push_back(std::move(address));
  }
  // Folders contain screens, except for those in "Looks/".
  const bool isGame = trees.size() > a_options.trees.size()
                          ? !trees.front().starts_with("Looks/")
                          : std::ranges::any_of(trees, [](const std::string& a) { return a.starts_with("UI/"); });
  if (trees.front().starts_with("Stock/"))
    a_options.player.clear();  // otherwise citizens would walk behind the controls
  a_options.trees = cinematic ? std::vector{*cinematic} : std::move(trees);
  Display::SetSize(a_options.width, a_options.height);
  std::string fault;
  if (!Window::Open(a_options.width, a_options.height, a_options.trees.front(), !a_options.picture.empty(), fault)) {
    std::fprintf(stderr, "Cannot open a window: %s\n", fault.c_str());
    return 1;
  }
  if (cinematic) return PlayCinematic(a_options);
  return isGame ? ShowInGame(a_options) : ShowAlone(a_options);
}

int Main(std::span<const char* const> a_arguments) {
  Options options;
  for (size_t i = 0; i < a_arguments.size(); ++i) {
    const std::string argument = a_arguments[i];
    if (!argument.starts_with("--")) {
      options.trees.push_back(argument);
    } else if (argument == "--help" || i + 1 == a_arguments.size() ||
               !ParseOption(argument, a_arguments[i + 1], options)) {
      std::fputs(c_help, argument == "--help" ? stdout : stderr);
      return argument == "--help" ? 0 : 2;
    } else {
      ++i;
    }
  }
  if (!options.trees.empty()) return Run(std::move(options));
  std::fputs(c_help, stderr);
  return 2;
}

}  // namespace

}  // namespace qorv

int main(int a_count, char** a_arguments) {
  return qorv::Main(std::span(a_arguments + 1, static_cast<size_t>(a_count - 1)));
}
