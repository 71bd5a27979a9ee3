// Shows authored trees alone: a screen on a canvas of its own, models beside each other in a world of their own.
#include <charconv>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "assets/AssetFactory.h"
#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/view/Camera.h"
#include "engine/view/Drawn.h"
#include "engine/view/Light.h"
#include "engine/window/Window.h"
#include "foundation/files/Folders.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Types.h"

namespace qorv {

namespace {

constexpr const char* c_help =
    "Usage: tools/show TREE... [options]\n"
    "  TREE            its address: Looks/House, or the path of its file\n"
    "  --set NAME      switches or triggers this parameter of the tree's animators; may be given several times\n"
    "  --size WxH      size of the display (1136x640)\n"
    "  --turn DEGREES  from which side models are seen (-30)\n"
    "  --after SECONDS when the picture is taken (1)\n"
    "  --picture FILE  write a PNG picture instead of opening a window\n"
    "  --content DIR   where the authored content lies\n";

struct Wanted {
  std::vector<std::string> trees;
  std::vector<std::string> parameters;
  std::string picture;
  std::string content = "content";
  int width = 1136;
  int height = 640;
  float turn = -30;
  float after = 1;
};

template <class T>
bool ReadNumber(std::string_view a_text, T& a_number) {
  const char* end = a_text.data() + a_text.size();
  const auto [at, error] = std::from_chars(a_text.data(), end, a_number);
  return error == std::errc() && at == end;
}

// False when the option is none, or its value does not fit.
bool Take(std::string_view a_name, const std::string& a_value, Wanted& a_wanted) {
  if (a_name == "--set") return a_wanted.parameters.push_back(a_value), true;
  if (a_name == "--picture") return a_wanted.picture = a_value, true;
  if (a_name == "--content") return a_wanted.content = a_value, true;
  if (a_name == "--turn") return ReadNumber(a_value, a_wanted.turn);
  if (a_name == "--after") return ReadNumber(a_value, a_wanted.after);
  const size_t cross = std::min(a_value.find('x'), a_value.size());
  return a_name == "--size" && ReadNumber(std::string_view(a_value).substr(0, cross), a_wanted.width) &&
         ReadNumber(std::string_view(a_value).substr(std::min(cross + 1, a_value.size())), a_wanted.height) &&
         std::min(a_wanted.width, a_wanted.height) > 0;
}

// "content/resources/Looks/House.tree" is as good as "Looks/House".
std::string AddressOf(std::string a_tree) {
  for (const std::string folder : {"resources/", "bundles/"}) {
    const size_t at = a_tree.find(folder);
    if (at != a_tree.npos) a_tree.erase(0, at + folder.size());
  }
  if (a_tree.ends_with(".tree")) a_tree.resize(a_tree.size() - 5);
  return a_tree;
}

// What is shown, and what it needs around it.
class Stage {
 public:
  explicit Stage(const Wanted& a_wanted) : m_wanted(a_wanted) {}

  // False when one of the trees cannot be read; the log says why.
  bool Show() {
    DestroyNow(m_top);
    m_top = SceneObject::New("Stage");
    SceneObject* eye = SceneObject::New("Camera", m_top.Get());
    Camera* camera = eye->Add<Camera>();
    camera->main = true;
    camera->background = {0.45f, 0.5f, 0.55f, 1};
    // A town with a camera and a sun of its own: screens are laid over it.
    for (const std::string& name : m_wanted.trees) {
      const Ref<SceneObject> tree = Content::Load<SceneObject>(AddressOf(name));
      if (!tree || tree->Rect() || tree->GetAllInChildren<Camera>().empty()) continue;
      SceneObject::Clone(*tree, m_top.Get());
      DestroyNow(Ref<SceneObject>(eye));
      for (const std::string& other : m_wanted.trees) {
        const Ref<SceneObject> screen = Content::Load<SceneObject>(AddressOf(other));
        if (screen && screen->Rect()) SceneObject::Clone(*screen, screen->Get<Canvas>() ? m_top.Get() : &NewCanvas());
      }
      return true;
    }
    SceneObject* sun = SceneObject::New("Sun", m_top.Get());
    sun->SetLocalAngles({50, m_wanted.turn + 40, 0});
    sun->Add<Light>();

    float edge = 0;
    bool isWhole = true;
    for (const std::string& name : m_wanted.trees) {
      const Ref<SceneObject> tree = Content::Load<SceneObject>(AddressOf(name));
      if (!tree) std::fprintf(stderr, "There is no tree %s.\n", name.c_str());
      isWhole &= tree != nullptr;
      if (tree && tree->Rect()) {
        SceneObject::Clone(*tree, tree->Get<Canvas>() ? m_top.Get() : &NewCanvas());
      } else if (tree) {
        edge = PutBeside(*SceneObject::Clone(*tree, m_top.Get()), edge);
      }
    }
    LookAtAll(*camera);
    return isWhole;
  }

  void SetParameters() const {
    for (Animator* animator : m_top->GetAllInChildren<Animator>()) {
      for (const std::string& name : m_wanted.parameters) animator->Set(name, true);
    }
  }

 private:
  SceneObject& NewCanvas() const {
    SceneObject* screen = SceneObject::New("Screen", m_top.Get());
    screen->Add<Canvas>();
    ScreenScale* scale = screen->Add<ScreenScale>();
    scale->SetReference({1136, 640});
    scale->SetSmallest(scale->Reference());  // as the game's root canvas does
    return *screen;
  }

  static Bounds BoxOf(const SceneObject& a_tree) {
    const std::vector<Drawn*> all = a_tree.GetAllInChildren<Drawn>();
    Bounds box = all.empty() ? Bounds() : all.front()->Box();
    for (const Drawn* drawn : all) box.Encapsulate(drawn->Box());
    return box;
  }

  // Gives where the next one may begin.
  static float PutBeside(SceneObject& a_model, float a_edge) {
    const Bounds box = BoxOf(a_model);
    const float shift = a_edge - box.Min().x;
    a_model.SetPosition(a_model.Position() + Vector3(shift, 0, 0));
    return a_edge + box.Size().x + 2;
  }

  void LookAtAll(Camera& a_camera) const {
    const Bounds box = BoxOf(*m_top);
    SceneObject& eye = a_camera.Owner();
    eye.SetLocalAngles({25, m_wanted.turn, 0});
    a_camera.fieldOfView = 30;
    // As near as the corners of the box allow.
    float distance = 1;
    const float up = std::tan(0.2618f);
    const float across = up * a_camera.Aspect();
    for (int corner = 0; corner < 8; ++corner) {
      const Vector3 to(corner & 1 ? box.extents.x : -box.extents.x, corner & 2 ? box.extents.y : -box.extents.y,
                       corner & 4 ? box.extents.z : -box.extents.z);
      const Vector3 seen = eye.DirectionToLocal(to);
      distance = std::max(distance, std::max(std::abs(seen.x) / across, std::abs(seen.y) / up) * 1.1f - seen.z);
    }
    eye.SetPosition(box.center - eye.Forward() * distance);
    a_camera.farPlane = distance + 2 * box.extents.Magnitude() + 10;
  }

  const Wanted& m_wanted;
  Ref<SceneObject> m_top;
};

std::filesystem::file_time_type LastWritten(const std::string& a_folder) {
  std::filesystem::file_time_type last{};
  std::error_code gone;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(a_folder, gone)) {
    last = std::max(last, entry.last_write_time(gone));
  }
  return last;
}

void ShowAgainWhenWritten(Stage& a_stage, const std::string& a_content) {
  FrameLoop::Join(FrameLoop::Part::Inbox, [&, last = LastWritten(a_content), next = 0.0]() mutable {
    if (Clock::Real() < next) return;
    next = Clock::Real() + 0.5;
    const auto written = LastWritten(a_content);
    if (written == last) return;
    last = written;
    Content::SetFolder(a_content);
    a_stage.Show();
    a_stage.SetParameters();
  });
}

int Run(const Wanted& a_wanted) {
  Types::Close();
  FolderPaths paths = Folders::OfUser();
  paths.files += "/show";  // what is tried out here leaves the player's own files alone
  paths.data = a_wanted.content + "/data";
  Folders::Set(paths);
  Content::SetFolder(a_wanted.content);
  Display::SetSize(a_wanted.width, a_wanted.height);
  std::string fault;
  if (!Window::Open(a_wanted.width, a_wanted.height, a_wanted.trees.front(), !a_wanted.picture.empty(), fault)) {
    std::fprintf(stderr, "Nothing can be drawn: %s\n", fault.c_str());
    return 1;
  }
  AssetFactory::Instance();  // texts in the player's language
  Stage stage(a_wanted);
  bool isSound = stage.Show();
  constexpr float c_step = 1.0f / 30;
  FrameLoop::Step(c_step);
  stage.SetParameters();
  if (a_wanted.picture.empty()) {
    ShowAgainWhenWritten(stage, a_wanted.content);
    FrameLoop::Run();
    return 0;
  }
  for (float time = 0; time < a_wanted.after; time += c_step) FrameLoop::Step(c_step);
  isSound &= Window::Shot(a_wanted.picture);
  FrameLoop::Finish();
  return isSound ? 0 : 1;
}

int Main(std::span<const char* const> a_arguments) {
  Wanted wanted;
  for (size_t i = 0; i < a_arguments.size(); ++i) {
    const std::string argument = a_arguments[i];
    if (!argument.starts_with("--")) {
      wanted.trees.push_back(argument);
    } else if (argument == "--help" || i + 1 == a_arguments.size() || !Take(argument, a_arguments[i + 1], wanted)) {
      std::fputs(c_help, argument == "--help" ? stdout : stderr);
      return argument == "--help" ? 0 : 2;
    } else {
      ++i;
    }
  }
  if (!wanted.trees.empty()) return Run(wanted);
  std::fputs(c_help, stderr);
  return 2;
}

}  // namespace

}  // namespace qorv

int main(int a_count, char** a_arguments) {
  return qorv::Main(std::span(a_arguments + 1, static_cast<size_t>(a_count - 1)));
}
