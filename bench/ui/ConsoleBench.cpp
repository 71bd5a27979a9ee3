// Measures the developer console with 250 lines of log and twice its usual commands: opening it and filtering by each
// key.
#include <benchmark/benchmark.h>

#include <array>

#include "console/CSR.h"
#include "console/CSRCommandAttribute.h"
#include "console/CSRCommandProcessor.h"
#include "console/CSRManager.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Button.h"
#include "engine/screen/Input.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"

namespace qorv {

// Adds 116 commands that do nothing, to lengthen the list of the console.
struct MoreCommands : Object {
  QORV_TYPE(MoreCommands, Object)
 public:
  static void Nothing(int32_t /*a_amount*/) {}
};
QORV_DESCRIBE(MoreCommands) {
  // Method receives a bare pointer from c_str(). The array is static and of fixed size, so these
  // pointers stay valid after this function has returned.
  static std::array<std::string, 116> names;
  for (size_t i = 0; i < names.size(); ++i) {
    names[i] = "ManyCommands" + std::to_string(i);
    type.Method(names[i].c_str(), &Self::Nothing)
        .Parameter("a_amount")
        .With(New<CSRCommandAttribute>("ManyCommands <amount>"));
  }
}

namespace {

// A game with the console enabled, the extra commands registered and the log filled. The game
// member is constructed before the constructor body runs, although it is declared last.
struct ConsoleGame {
  ConsoleGame() {
    Files::MakeFolders(Folders::Data());
    const std::string config = Folders::Data() + "/" + CSRManager::CSR_CONFIG_FILE_NAME;
    // The file must exist when the manager is created in the next lines. It is remembered whether
    // it was there already, so that only a file written here is deleted again and an existing one
    // is left alone.
    const bool isThere = Files::Exists(config);
    if (!isThere) Files::Replace(config, "<Config><Enabled>true</Enabled></Config>");
    CSRManager::Instance();
    if (!isThere) Files::Delete(config);  // it would also enable the console in the game
    CSRCommandProcessor::RegisterCommands(MoreCommands::StaticType());
    for (int i = 0; i < 250; ++i) CSR::Status("What a command says, line " + std::to_string(i));
  }
  static void Open() {
    CSRManager::Get().ShowCSRMenu();
    for (int i = 0; i < 3; ++i) FrameLoop::Step(1 / 30.0f);
  }
  // This toggles the menu, so it closes it only if it is open; a call without a preceding Open
  // would show it instead.
  static void Close() {
    CSRManager::Get().ToggleCSRMenu();
    FrameLoop::Step(1 / 30.0f);
  }
  // Counts all buttons of the menu, not only those of commands. OpenConsole therefore checks for
  // at least as many rows as commands, not for an equal number.
  static size_t Rows() { return CSRManager::Get().CsrMenu()->GetAllInChildren<Button>().size(); }
  ScreenGame game{"content", "Trained"};
};

void OpenConsole(benchmark::State& a_state) {
  const ConsoleGame game;
  for (auto _ : a_state) {
    ConsoleGame::Open();
    // The check and the closing are not timed. Each pass has to close the console, or the next one
    // would not measure an opening.
    a_state.PauseTiming();
    if (ConsoleGame::Rows() < CSRCommandProcessor::CommandMap().size())
      a_state.SkipWithError("Some commands have no row.");
    ConsoleGame::Close();
    a_state.ResumeTiming();
  }
}
BENCHMARK(OpenConsole)->Unit(benchmark::kMillisecond);

// Filters the commands by one letter and erases it again.
void FilterCommandsByLetter(benchmark::State& a_state) {
  const ConsoleGame game;
  ConsoleGame::Open();
  const size_t rows = ConsoleGame::Rows();
  for (auto _ : a_state) {
    Input::Type("m");
    FrameLoop::Step(1 / 30.0f);
    // Compares with the count taken before any letter was typed. It works in each pass because the
    // Backspace below empties the filter again.
    if (ConsoleGame::Rows() == rows) a_state.SkipWithError("The list was not filtered.");
    Input::KeyDown(KeyCode::Backspace);
    FrameLoop::Step(1 / 30.0f);
    // The key is held for one frame so that the game sees it, then released so that the next pass
    // makes a new press.
    Input::KeyUp(KeyCode::Backspace);
  }
  ConsoleGame::Close();
}
BENCHMARK(FilterCommandsByLetter)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
