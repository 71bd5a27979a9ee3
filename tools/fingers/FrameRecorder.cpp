#include "tools/fingers/FrameRecorder.h"

#include <algorithm>
#include <cstdio>
#include <optional>

#include "client/start/QorvSimClient.h"
#include "driver/game/TestFingers.h"
#include "driver/screens/ContactSheet.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Display.h"
#include "engine/window/Window.h"
#include "foundation/files/Files.h"
#include "foundation/time/Clock.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

namespace {

struct Recording {
  Vector3 place;
  int32_t unit = 0;
  int size = 0;
  ContactSheet sheet;
};
std::optional<Recording> s_recording;

PixelRows CutOut(const PixelRows& a_picture, Vector2 a_middle, int a_size) {
  const int size = std::min({a_size, a_picture.width, a_picture.height});
  const auto start = [&](float a_at, int a_length) {
    return std::clamp(static_cast<int>(a_at) - size / 2, 0, a_length - size);
  };
  const int left = start(a_middle.x, a_picture.width);
  const int low = start(a_middle.y, a_picture.height);
  PixelRows part{size, size, {}};
  for (int y = low; y < low + size; ++y) {
    const auto row = a_picture.pixels.begin() + y * a_picture.width + left;
    part.pixels.insert(part.pixels.end(), row, row + size);
  }
  return part;
}

void RecordFrame() {
  if (!s_recording || Clock::RealStep() <= 0) return;
  const GameInstance* game = Current::Game();
  if (game && game->CurrentTown && s_recording->unit != 0) {
    for (const auto& unit : game->CurrentTown->Attackers()) {
      if (unit->TemplateID() == s_recording->unit) s_recording->place = unit->Position().ToVector();
    }
  }
  s_recording->sheet.Add(CutOut(Window::Screenshot(), TestFingers::Pixel(s_recording->place), s_recording->size));
}

}  // namespace

void FrameRecorder::Begin(Vector3 a_place, int32_t a_unit, int a_size) {
  constexpr int c_afterDrawing = 100;
  [[maybe_unused]] static const bool registered =
      FrameLoop::Register(FrameLoop::Phase::Drawing, &RecordFrame, c_afterDrawing);
  s_recording = Recording{a_place, a_unit, a_size, {}};
  Window::SetDrawing(true);
}

void FrameRecorder::End(const std::string& a_file) {
  if (!s_recording) return void(std::printf("no recording is running\n"));
  Window::SetDrawing(false);
  Files::Replace(a_file, PictureFile::WritePng(s_recording->sheet.Make()));
  s_recording.reset();
  std::printf("%s\n", a_file.c_str());
}

}  // namespace qorv
