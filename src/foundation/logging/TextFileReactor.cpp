#include "foundation/logging/TextFileReactor.h"

namespace qorv {

static const Color c_white(1, 1, 1), c_yellow(1, 0.92f, 0.016f), c_red(1, 0, 0), c_blue(0, 0, 1),
    c_grey(0.5f, 0.5f, 0.5f);

Color HardCopyLog::GetColor(LogType a_type) {
  switch (a_type) {
    case LogType::Error:
    case LogType::Exception:
      return c_red;
    case LogType::Assert:
      return c_blue;
    case LogType::Warning:
      return c_yellow;
    case LogType::Log:
      return c_white;
  }
  return c_grey;
}

Color HardCopyLog::GetColor(LogLevel a_level) {
  if (a_level < LogLevel::Status) {
    const float shade = static_cast<float>(a_level) / 200.0f + 0.2f;
    return {shade, shade, shade};
  }
  if (a_level == LogLevel::Status) return c_white;
  if (a_level <= LogLevel::Warning) return c_yellow;
  return a_level <= LogLevel::Abort ? c_red : c_grey;
}

}  // namespace qorv
