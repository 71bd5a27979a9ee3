// Runs the whole game with the developer console enabled.
#pragma once

#include <string>

#include "console/CSRCommandProcessor.h"
#include "console/CSRManager.h"
#include "driver/game/HomeState.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/server/Journey.h"

namespace qorv {

// Enables the console. Must be created before the client starts.
struct ConsoleFile {
  ConsoleFile() {
    Files::MakeFolders(Folders::Files() + "/data");
    Files::Replace(Folders::Files() + "/data/CSRConfig.xml", "<Config><Enabled>true</Enabled></Config>");
  }
};

struct ConsoleJourney : ConsoleFile, Journey {
  explicit ConsoleJourney(const LocalServer::Options& a_server = {}) : Journey(a_server) {}

  static PlayerInfoData& Info() { return *Game().Player->Data->Info; }
  static void Run(const std::string& a_line) {
    using Result = CSRCommandProcessor::CommandResult;
    const Result result = CSRCommandProcessor::ProcessCommand(a_line);
    EXPECT_EQ(result.m_returnType, Result::ReturnType::SUCCESS) << result.m_result;
  }
  // Opens the console, types the line, submits it and closes the console.
  static void Type(const std::string& a_line) {
    TestScreen(&MainUICanvas::Instance()->Owner()).Press("ConsoleButton");
    TestGameServer::Pass(0.5f);
    const TestScreen console(CSRManager::Get().CsrMenu().Get());
    console.Type("Line/Input", a_line);
    console.Press("Submit");
    TestGameServer::Pass(0.5f);
    console.Press("Close");
    TestGameServer::Pass(0.5f);
    EXPECT_FALSE(CSRManager::Get().CSRMenuIsOn());
  }
  static void ReloadPlayer() {
    HomeState::SendActions(&TestGameServer::Pass);
    QorvSimClient& client = QorvSimClient::Get();
    client.ReconnectingPlayer = true;
    client.ReloadPlayerData(false, true, true);
    Wait([&] { return client.ReconnectingPlayer; });
  }
};

}  // namespace qorv
