// Commands that print information about the device, the build and the memory, and commands that simulate a missing
// network or a server whose data differs from that of the client.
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

  // Returns "16:9", for example. Common prime factors above 200 are not removed.
  static std::string GetRatio(int32_t a_width, int32_t a_height);

 private:
  static int32_t m_nMemoryReportIndex;  // the number of the next report
};

}  // namespace qorv
