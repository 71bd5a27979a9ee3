/*
 * Reads an XML file of settings into a map of strings and answers lookups from it. Load starts a
 * coroutine, so the settings may arrive later: until m_initialized is set, Loaded returns null and
 * Find throws. A failed load sets m_hasFailed instead and leaves the map empty.
 */
#include "net/ClientConfig.h"

#include <cctype>
#include <stdexcept>

#include "assets/ClientVersion.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/files/Xml.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "platform/tasks/Runnable.h"
#include "storage/SecureFile.h"

namespace qorv {

QORV_DESCRIBE(ClientConfig) {}

LogSubSystem& ClientConfig::SubSys = LogSubSystem::Create("ClientConfig");

void ClientConfig::Load() {
  Runnable::Run(LoadCR(Ref<ClientConfig>(this)), "ClientConfigLoad");
}

const ClientConfig* ClientConfig::Loaded() {
  return HasInstance() && Instance()->m_initialized ? Instance() : nullptr;
}
std::string ClientConfig::AppVersion() {
  const ClientConfig* config = Loaded();
  return config ? config->Get("AppVersion") : "";
}

void ClientConfig::Reset() {
  m_config.clear();
  m_initialized = m_hasFailed = false;
}

// Holding a Ref instead of a plain pointer keeps the object alive while the coroutine waits for
// the request.
Routine ClientConfig::LoadCR(Ref<ClientConfig> a_self) {
  a_self->Reset();
  const std::string path = Folders::Data() + "/ClientConfig.xml";
  std::string bytes, problem;
  if (path.find("://") != std::string::npos) {  // the data folder is inside the application package
    const Ref<WebRequest> request = WebRequest::Fetch(path);
    co_await Done(request);
    bytes = request->Bytes();
    problem = request->Error();
  } else {
    try {
      bytes = Files::Read(path);
    } catch (const FileError& error) {
      problem = error.what();
    }
  }
  XmlDocument document;
  const std::optional<std::string> plain = SecureFile::Decode(std::move(bytes));
  // An error from reading the file is kept, since decoding the missing bytes would only replace it
  // with a misleading message.
  if (problem.empty()) problem = plain ? document.Read(*plain) : "it cannot be deciphered";
  if (!problem.empty()) {
    log::Final(SubSys.Error() + "Cannot read the client configuration: " + problem);
    a_self->m_hasFailed = true;
    co_return;
  }
  for (const XmlNode node : document.Root().Child("Configuration")) {
    // The element name is the key; if a name occurs twice, the last value wins.
    if (node.IsElement()) a_self->m_config[std::string(node.Name())] = node.InnerText();
  }
  // Set last, so that Loaded never hands out a partly filled map.
  a_self->m_initialized = true;
}

const std::string* ClientConfig::Find(const std::string& a_key) const {
  if (!m_initialized) throw std::logic_error("ClientConfig is not initialized yet!");
  const auto found = m_config.find(a_key);
  return found == m_config.end() ? nullptr : &found->second;
}

std::string ClientConfig::GetVeskarURL(const std::string& a_serviceName) const {
  const std::string host = Get("FelderwynHost");
  return host.empty() ? "" : Fill("{0}/mobile/rest/external/{1}/", host, a_serviceName);
}

std::string ClientConfig::GetVersionInformation(bool a_checkEnabled) const {
  // A missing key counts as "on", but an empty or unknown value hides the version if
  // a_checkEnabled is true. Case is ignored: "True" works like "true".
  std::string shown = Get("VersionDisplayed", "on");
  for (char& c : shown) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  if (a_checkEnabled && shown != "on" && shown != "1" && shown != "true") return "";
  // Without a release, Revision takes its place: AppVersion "1.2" and Revision "77" give "1.2 77".
  const std::string release = ClientVersion::ConfigVersion().LocalVersion().Release();
  return Fill("{0} {1}", Get("AppVersion"), release.empty() ? Get("Revision") : release);
}

}  // namespace qorv
