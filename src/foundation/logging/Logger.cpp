#include "foundation/logging/Logger.h"

#include <algorithm>

#include "foundation/files/Folders.h"

namespace qorv {

bool Logger::InstallReactor(const Ref<log::Reactor>& a_reactor) {
  return a_reactor && a_reactor->Activate();
}

bool Logger::UninstallReactor(std::string_view a_name) {
  Ref<log::Reactor> reactor = FindReactor(a_name);
  if (!reactor) return false;
  reactor->Uninstall();
  return true;
}

std::string Logger::GetStackTrace(std::span<const StackFrame> a_stackTrace, bool a_oneLine, bool a_verbose) {
  std::string text;
  text.reserve(499);
  AppendStackTrace(text, a_stackTrace, a_oneLine, a_verbose);
  return text;
}

void Logger::AppendStackTrace(std::string& a_text, std::span<const StackFrame> a_stackTrace, bool a_oneLine,
                              bool a_verbose) {
  for (const StackFrame& frame : a_stackTrace) {
    if (frame.method.empty() || frame.declaringClass.empty()) continue;
    if (a_verbose && !frame.nameSpace.empty()) a_text += frame.nameSpace + ".";
    if (a_verbose || frame.method.starts_with(".")) a_text += frame.declaringClass + ":";
    a_text += frame.method;
    if (a_verbose) {
      a_text += "(";
      for (const std::string& type : frame.parameterTypes) {
        if (&type != &frame.parameterTypes.front()) a_text += ", ";
        a_text += type;
      }
      a_text += ")";
    }
    std::string file = a_verbose ? frame.file : frame.file.substr(frame.file.find_last_of("/\\") + 1);
    if (!file.empty()) {
      if (file.starts_with(ProjectFolder())) file.erase(0, ProjectFolder().size());
      a_text += " (at " + file + ":" + std::to_string(frame.line) + ")";
    }
    a_text += a_oneLine ? " | " : "\n";
  }
}

const std::string& Logger::ProjectFolder() {
  static const std::string folder = [] {
    std::string path = Folders::Data();
    std::ranges::replace(path, '/', '\\');
    return path;
  }();
  return folder;
}

}  // namespace qorv
