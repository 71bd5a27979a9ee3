#include "console/commands/SystemCommands.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "client/start/LoadTimer.h"
#include "client/start/QorvMatchmaker.h"
#include "client/start/QorvSimClient.h"
#include "console/CSR.h"
#include "console/CSRManager.h"
#include "console/FPSDisplay.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "engine/device/Device.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "foundation/files/Files.h"
#include "foundation/text/Fill.h"
#include "net/ClientConfig.h"
#include "net/QVWWWSettings.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "platform/device/OS.h"
#include "platform/instances/ApplicationSettings.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "store/offers/DMOfferManager.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"

namespace qorv {

QORV_DESCRIBE(SystemCommands) {
  Command(type, "FPS", &Self::FPS, "FPS: Toggle display of FPS");
  Command(type, "SystemInfo", &Self::SystemInfo, "Display version, memory, and other values");
  Command(type, "Version", &Self::Version, "Version: Shows current client version and build revision.");
  Command(type, "ReportMemoryUsage", &Self::ReportMemoryUsage,
          "ReportMemoryUsage: Reports memory usage to the console.");
  Command(type, "DumpMemory", &Self::DumpMemory, "DumpMemory: Writes a memory usage report to local storage.");
  Command(type, "CameraReport", &Self::CameraReport);
  Command(type, "LogLoadTimeData", &Self::LogLoadTimeData);
  Command(type, "PrintSystemStatus", &Self::PrintSystemStatus);
  Command(type, "AirplaneMode", &Self::AirplaneMode, "Simulate going offline or online").Parameter("a_offline");
  Command(type, "TestSummaryRead", &Self::TestSummaryRead, "TestSummaryRead");
  Command(type, "TestSummaryWrite", &Self::TestSummaryWrite, "TestSummaryWrite");
  Command(type, "Desync", &Self::Desync, "Forces server desync");
  Command(type, "TestJSON", &Self::TestJSON, "TestJSON");
  Command(type, "MMInfo", &Self::MMInfo, "MMInfo - show details of last matchmaking");
}

// --- Device and build ---

void SystemCommands::FPS() {
  SceneObject& manager = Ref(CSRManager::Instance())->Owner();
  if (auto* display = manager.Get<FPSDisplay>()) {
    display->SetEnabled(!display->Enabled());
  } else {
    manager.Add<FPSDisplay>();
  }
}

std::string SystemCommands::GetRatio(int32_t a_width, int32_t a_height) {
  for (int32_t divisor = 2; divisor < 200 && a_width > 0 && a_height > 0; ++divisor) {
    while (a_width % divisor == 0 && a_height % divisor == 0) {
      a_width /= divisor;
      a_height /= divisor;
    }
  }
  return Fill("{0}:{1}", a_width, a_height);
}

void SystemCommands::SystemInfo() {
  const DisplayFacts& display = Display::Facts();
  const DeviceFacts& device = Device::Facts();
  CSR::Status(Fill("Screen size {0}x{1} dpi {2} res {3} ori {4}", display.width, display.height, display.dotsPerInch,
                   GetRatio(display.resolutionWidth, display.resolutionHeight), Value(display.orientation).ToText()));
  CSR::Status(
      Fill("OS ver {0} {1} mem {2:N0}mb", OS::GetOperatingSystem(), OS::GetVersion(), OS::GetSystemMemorySize()));
  CSR::Status(Fill("Storage free {0:N0}mb", OS::EstimateFreeStorageBytes() / 1048576));
  CSR::Status(
      Fill("Memory resident {0:N0}kb virtual {1:N0}kb", OS::GetResidentSize() / 1024, OS::GetVirtualSize() / 1024));
  CSR::Status(Fill("Network internet {0}", Value(Network::Kind()).ToText()));
  CSR::Status(Fill("{0} ver {1} plat {2} lang {3}", device.engineName, device.engineVersion,
                   Value(device.platform).ToText(), Value(device.language).ToText()));
  CSR::Status("Game ver " + ClientConfig::Get().GetVersionInformation(true));
}

void SystemCommands::Version() {
  CSR::Status(ClientConfig::Get().GetVersionInformation(true));
}

void SystemCommands::CameraReport() {
  const CameraLocation& place = Ref(QorvSimCamera::Instance())->Loc();
  const Vector3 point = place.m_focalGroundPoint;
  CSR::Status(Fill("FocalPt : ({0:F1}, {1:F1}, {2:F1})\nDistance: {3}", point.x, point.y, point.z, place.m_dist));
}

void SystemCommands::LogLoadTimeData() {
  LoadTimer::LogTimingData();
}

// --- Memory ---

static std::string GetMemorySizes() {
  return Fill("Resident Size: {0}k, Virtual Size: {1}k\n", OS::GetResidentSize() / 1024, OS::GetVirtualSize() / 1024);
}

void SystemCommands::ReportMemoryUsage() {
  CSR::Status(GetMemorySizes());
}

int32_t SystemCommands::m_nMemoryReportIndex = 0;

void SystemCommands::DumpMemory() {
  std::vector<Scenes::Count> usage = Scenes::CountObjects();
  std::ranges::stable_sort(usage, std::greater(), &Scenes::Count::bytes);
  static constexpr const char* c_line = "----------------------------\n";
  std::string report = GetMemorySizes() + c_line + "OBJECTS\n" + c_line;
  for (const Scenes::Count& row : usage) {
    report += Fill("Type: {0}, Count: {1}, Memory Used: {2} bytes\n", row.type->Name(), row.number, row.bytes);
  }
  std::string folder = OS::GetAndroidExternalFilesDirectory();
  if (folder.empty()) folder = OS::GetStableFilesDirectory();
  const std::string path = Fill("{0}/MemoryReport_{1}.log", folder, m_nMemoryReportIndex);
  Files::Replace(path, report);
  ++m_nMemoryReportIndex;
  CSR::Status(Fill("Memory Report {0} dumped.", path));
}

// --- Network and server ---

void SystemCommands::AirplaneMode(bool a_offline) {
  ApplicationSettings::Get().SetValue(Fill("{0}.AlwaysOffline", QVWWWSettings::Prefix()), a_offline);
}

void SystemCommands::PrintSystemStatus() {
  const SystemStatus& status = *ConsoleGame::Data().SystemStatus;
  const TutorialSequence* active = TutorialManager::ActiveTutorial();
  CSR::Status(Fill("Close Friend Available Level: {0}", status.m_closeFriendsAvailableLvl));
  CSR::Status(Fill("Close Friends Enabled: {0}", status.m_closeFriendsEnabled));
  CSR::Status(Fill("DM Offers Enabled: {0}", status.m_dmOffersEnabled));
  CSR::Status(Fill("Enabled DM Offer Types: {0}", status.m_enabledDMOfferTypes));
  CSR::Status(Fill("Events Enabled: {0}", status.m_eventsEnabled));
  CSR::Status(Fill("DMOffer CSR Enabled: {0}", !DMOfferManager::CSRDisableDMOffers));
  CSR::Status(Fill("Active Tutorial: {0}", active ? active->Name() : "None"));
}

static void AskForSummary(const char* a_call, ServerActionManager::Callback a_onDone) {
  const std::string player = Ref(QorvUserManager::LocalPlayerHandle())->id();
  ServerActionManager::SendVTSRequest(a_call, {{"a_playerID", player}}, std::move(a_onDone));
}
void SystemCommands::TestSummaryRead() {
  AskForSummary("PlayerSummary/TestRead", [](const auto*) { CSR::Status("hello world"); });
}
void SystemCommands::TestSummaryWrite() {
  AskForSummary("PlayerSummary/TestWrite", nullptr);
}

void SystemCommands::Desync() {
  ConsoleGame::Send<TestFailAction>();
}

void SystemCommands::TestJSON() {
  CSR::Status("JSON test: " + QorvSimClient::Get().TestJSON());
}

void SystemCommands::MMInfo() {
  const MMDebug* info = QorvMatchmaker::GetDebugInfo();
  if (!info) {
    return CSR::Status(
        "No info returned from VTS - make sure QA_MATCHMAKING_ASYNC_INCLUDE_DEBUG_INFO_IN_JSON is set to true on the "
        "server");
  }
  CSR::Status("Matchmaker response: " + info->m_description);
  CSR::Status("Attacker offense rank: " + info->m_attackerRankOffense);
  CSR::Status(Fill("Attacker offense star average: {0}", info->m_offensiveStarAverage));
  CSR::Status("Defender defense rank: " + info->m_defenderRankDefense);
}

}  // namespace qorv
