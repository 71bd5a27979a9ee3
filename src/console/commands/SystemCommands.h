// Commands that tell of the device, the build and the memory, and that try how the client gets along without a network
// or with a server that has another copy of the player.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class SystemCommands final : public Object {
  QORV_TYPE(SystemCommands, Object)
 public:
  static void FPS();
  static void SystemInfo();
  static void Version();
  static void ReportMemoryUsage();
  static void DumpMemory();
  static void CameraReport();
  static void LogLoadTimeData();
  static void PrintSystemStatus();

  static void AirplaneMode(bool a_offline);
  static void TestSummaryRead();
  static void TestSummaryWrite();
  static void Desync();
  static void TestJSON();
  static void MMInfo();

  // "16:9"; common divisors from 200 on stay.
  static std::string GetRatio(int32_t a_width, int32_t a_height);

 private:
  static int32_t m_nMemoryReportIndex;  // of the next report
};

}  // namespace qorv
