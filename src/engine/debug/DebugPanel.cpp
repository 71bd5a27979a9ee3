/*
 * Sends what the panel hooks draw to an ImGui canvas, to a recorded list, or to both. Draw opens
 * an ImGui frame, runs the hooks while isDrawing is set, and converts the result into a
 * ScreenDrawing. Without a window, a callback in the Drawing phase runs the hooks for the
 * recording alone, unless they have already run in this frame. Both ways share one State.
 */
#include "engine/debug/DebugPanel.h"

#include <imgui.h>

#include <memory>
#include <optional>

#include "engine/frame/FrameLoop.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenDrawing.h"
#include "foundation/time/Clock.h"

namespace qorv {

namespace {

// Draws the panels with Dear ImGui. Exists only if the panels are shown in a window.
class PanelCanvas {
 public:
  PanelCanvas() {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.LogFilename = nullptr;
    ImFontConfig font;
    font.SizePixels = c_fontSize;
    io.Fonts->AddFontDefault(&font);
    unsigned char* pixels = nullptr;
    io.Fonts->GetTexDataAsAlpha8(&pixels, &m_font.width, &m_font.height);
    // ImGui owns the pixels, so they are copied, one byte each.
    m_font.pixels.assign(pixels, pixels + m_font.width * m_font.height);
    m_font.change = 1;
  }
  ~PanelCanvas() { ImGui::DestroyContext(); }
  PanelCanvas(const PanelCanvas&) = delete;
  PanelCanvas& operator=(const PanelCanvas&) = delete;

  void Begin() {
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {static_cast<float>(Display::Width()), static_cast<float>(Display::Height())};
    // ImGui requires a step above 0, so a step of 0 becomes 1 ms.
    io.DeltaTime = std::max(Clock::RealStep(), 0.001f);
    // The pointer's y counts from the bottom, ImGui's from the top: in a window 1080 high, 1000
    // becomes 80.
    io.MousePos = {Input::Pointer().x, io.DisplaySize.y - Input::Pointer().y};
    io.MouseDown[0] = Input::Held();
    ImGui::NewFrame();
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(io.DisplaySize);
    ImGui::Begin("Panels", nullptr,
                 ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoSavedSettings);
  }

  void Box(Rect a_area) {
    ImGui::GetWindowDrawList()->AddRectFilled(Min(a_area), Max(a_area), IM_COL32(0, 0, 0, 150), 4);
  }

  void Text(Rect a_area, std::string_view a_text, const DebugStyle& a_style) {
    ImDrawList& list = *ImGui::GetWindowDrawList();
    const int first = list.VtxBuffer.Size;
    const Color32 color(a_style.color);
    list.AddText(ImGui::GetFont(), static_cast<float>(a_style.size), Min(a_area),
                 IM_COL32(color.r, color.g, color.b, color.a), a_text.data(), a_text.data() + a_text.size());
    if (!a_style.italic) return;
    // Slants only the vertices added by this call, in proportion to their height above the foot.
    // For size 20 at y 100, the foot is 120: a vertex at 100 moves 4 pixels to the right, one at
    // 120 stays.
    const float foot = a_area.y + static_cast<float>(a_style.size);
    for (int i = first; i < list.VtxBuffer.Size; ++i)
      list.VtxBuffer[i].pos.x += (foot - list.VtxBuffer[i].pos.y) * 0.2f;
  }

  bool Button(Rect a_area, std::string_view a_text) {
    ImGui::SetCursorScreenPos(Min(a_area));
    // ImGui recognizes a button by its id from press to release, which can be frames apart. The
    // number tells buttons with equal texts apart. End resets it, so an id stays the same while as
    // many buttons are drawn before it.
    ImGui::PushID(m_buttons++);
    const bool pressed = ImGui::Button(std::string(a_text).c_str(), {a_area.width, a_area.height});
    ImGui::PopID();
    return pressed;
  }

  const ScreenDrawing& End() {
    ImGui::End();
    ImGui::Render();
    m_buttons = 0;
    m_drawing.vertices.clear();
    m_drawing.indices.clear();
    m_drawing.runs.clear();
    ++m_drawing.change;
    const ImDrawData& data = *ImGui::GetDrawData();
    for (int i = 0; i < data.CmdListsCount; ++i) Take(*data.CmdLists[i], data.DisplaySize.y);
    return m_drawing;
  }

 private:
  static constexpr float c_fontSize = 26;  // pixels; twice the native size of the default font

  static ImVec2 Min(Rect a_area) { return {a_area.x, a_area.y}; }
  static ImVec2 Max(Rect a_area) { return {a_area.x + a_area.width, a_area.y + a_area.height}; }

  // Appends one ImGui list and flips y to count from the bottom. Each list numbers its vertices
  // from 0, so indices are shifted by the vertices already taken: after 100 of them, index 3
  // becomes 103 if VtxOffset is 0.
  void Take(const ImDrawList& a_list, float a_height) {
    const uint32_t firstVertex = static_cast<uint32_t>(m_drawing.vertices.size());
    for (const ImDrawVert& vertex : a_list.VtxBuffer) {
      const auto part = [&](int a_shift) { return static_cast<uint8_t>(vertex.col >> a_shift); };
      const Color32 color(part(IM_COL32_R_SHIFT), part(IM_COL32_G_SHIFT), part(IM_COL32_B_SHIFT),
                          part(IM_COL32_A_SHIFT));
      m_drawing.vertices.push_back({{vertex.pos.x, a_height - vertex.pos.y}, {vertex.uv.x, vertex.uv.y}, color});
    }
    for (const ImDrawCmd& command : a_list.CmdBuffer) {
      ScreenRun& run = m_drawing.runs.emplace_back();
      run.glyphs = &m_font;
      // Flipping swaps the edges, so w gives the lower corner: at height 1080, a clip from 0 to
      // 100 becomes 980 to 1080.
      run.clip = Rect::FromCorners({command.ClipRect.x, a_height - command.ClipRect.w},
                                   {command.ClipRect.z, a_height - command.ClipRect.y});
      run.firstIndex = static_cast<uint32_t>(m_drawing.indices.size());
      run.indexCount = command.ElemCount;
      for (unsigned int i = 0; i < command.ElemCount; ++i) {
        const ImDrawIdx index = a_list.IdxBuffer[static_cast<int>(command.IdxOffset + i)];
        m_drawing.indices.push_back(firstVertex + command.VtxOffset + index);
      }
    }
  }

  GlyphPicture m_font;
  ScreenDrawing m_drawing;
  int m_buttons = 0;
};

struct State {
  std::unique_ptr<PanelCanvas> canvas;
  bool isDrawing = false;  // the hooks are drawing into the canvas
  bool isRecording = false;
  // Starts at a number that no real frame reaches, so that the hooks also run in frame 0.
  uint64_t lastFrame = ~uint64_t{0};  // the last frame in which the hooks ran
  std::vector<DebugPanel::Item> recorded;
  std::optional<std::string> pressed;
};

State& The() {
  static State state;
  return state;
}

void RunHooks() {
  State& state = The();
  state.lastFrame = Clock::Frame();
  state.recorded.clear();
  FrameLoop::DrawDebugPanels();
}

void Record(DebugPanel::Item a_item) {
  if (The().isRecording) The().recorded.push_back(std::move(a_item));
}

}  // namespace

void DebugPanel::Box(Rect a_area) {
  if (The().isDrawing) The().canvas->Box(a_area);
  Record({.kind = Item::IsBox, .area = a_area, .text = {}, .style = {}});
}

void DebugPanel::Text(Rect a_area, std::string_view a_text, const DebugStyle& a_style) {
  if (The().isDrawing) The().canvas->Text(a_area, a_text, a_style);
  Record({.kind = Item::IsText, .area = a_area, .text = std::string(a_text), .style = a_style});
}

bool DebugPanel::Button(Rect a_area, std::string_view a_text) {
  State& state = The();
  Record({.kind = Item::IsButton, .area = a_area, .text = std::string(a_text), .style = {}});
  bool pressed = state.isDrawing && state.canvas->Button(a_area, a_text);
  // The first button with this text consumes the simulated press, so it counts once. Until then
  // the press waits, over several frames if necessary.
  if (state.pressed == a_text) {
    state.pressed.reset();
    pressed = true;
  }
  return pressed;
}

void DebugPanel::SetRecording(bool a_recording) {
  static constexpr int c_behindTheWindow = 500;
  const auto runUndrawn = [] {
    if (The().isRecording && The().lastFrame != Clock::Frame()) RunHooks();
  };
  // The static registers the callback once, however often this function is called. It stays
  // registered, and does nothing while recording is off.
  [[maybe_unused]] static const bool registered =
      FrameLoop::Register(FrameLoop::Phase::Drawing, runUndrawn, c_behindTheWindow);
  The().isRecording = a_recording;
  The().recorded.clear();
}

const std::vector<DebugPanel::Item>& DebugPanel::Recorded() {
  return The().recorded;
}

void DebugPanel::Press(std::string a_text) {
  The().pressed = std::move(a_text);
}

const ScreenDrawing& DebugPanel::Draw() {
  State& state = The();
  if (!state.canvas) state.canvas = std::make_unique<PanelCanvas>();
  state.canvas->Begin();
  state.isDrawing = true;
  RunHooks();
  // The canvas accepts drawing only between Begin and End, so the flag must be off when the hooks
  // later run for a recording.
  state.isDrawing = false;
  return state.canvas->End();
}

}  // namespace qorv
