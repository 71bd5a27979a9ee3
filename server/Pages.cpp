// Requests without a form: the connection test, versions, content bundles, pictures and web pages.
#include <algorithm>

#include "foundation/files/Files.h"
#include "foundation/files/Xml.h"
#include "foundation/text/Numbers.h"
#include "net/Reachability.h"
#include "server/GameServer.h"
#include "server/Shop.h"

namespace qorv {
namespace {

Listener::Reply Page(const std::string& a_title, const std::string& a_text) {
  return {.headers = "Content-Type: text/html; charset=utf-8\r\n",
          .body = "<!doctype html><title>" + a_title + "</title><h1>" + a_title + "</h1><p>" + a_text + "</p>\n"};
}

// Returns the requested range, such as "bytes=0-99", or the whole file.
Listener::Reply ServeRange(const std::string& a_range, std::string a_file) {
  constexpr std::string_view c_unit = "bytes=";
  const size_t dash = a_range.find('-');
  size_t first = 0, last = 0;
  const bool isPart = a_range.starts_with(c_unit) && dash != std::string::npos &&
                      TryParse(a_range.substr(c_unit.size(), dash - c_unit.size()), first) && first < a_file.size();
  if (!isPart) return {.body = std::move(a_file)};
  if (!TryParse(a_range.substr(dash + 1), last)) last = a_file.size();
  last = std::min(last, a_file.size() - 1);
  if (last < first) return {.status = "416 Range Not Satisfiable"};
  return {.status = "206 Partial Content",
          .headers = "Content-Range: bytes " + std::to_string(first) + "-" + std::to_string(last) + "/" +
                     std::to_string(a_file.size()) + "\r\n",
          .body = a_file.substr(first, last + 1 - first)};
}

}  // namespace

std::string GameServer::ClientVersion() const {
  XmlDocument configuration;
  configuration.Read(Files::Read(m_options.content + "/data/ClientConfig.xml"));
  return configuration.Root().Child("Configuration").Child("AppVersion").InnerText();
}

std::optional<Listener::Reply> GameServer::ServePage(const Listener::Request& a_request) {
  const std::string path = a_request.Path();
  const std::string name = a_request.Name();
  if (path == "/qvncsi.txt") return Listener::Reply{.body = Reachability::c_marker};
  if (path == "/versions.txt") return Listener::Reply{.body = ClientVersion() + " r0\n"};
  if (path == "/news.html") return Page("News", "All roads are open. Mind the meteors.");
  if (path == "/questions.html") return Page("Questions", "This server is for development: ask whoever started it.");
  if (path == "/ticket.html") {
    return Page("Support",
                "Nobody reads tickets here. Your game keeps a log, Client.log; ./run --help says where it is.</p>"
                "<p><a href=\"questions.html\">Questions and answers</a>");
  }
  if (path == "/privacy.html") {
    return Page("Privacy",
                "This server keeps your town, your letters and what you say, in one folder of this machine.");
  }
  if (path == "/optout") {
    Log("event OptOut " + a_request.target.substr(std::min(a_request.target.find('?'), a_request.target.size())));
    return Listener::Reply{.body = "ok"};
  }
  if (path.starts_with("/portraits/")) return Picture(name);
  if (path.starts_with("/goods/")) return Shop::Picture(*this, name);
  if (!path.starts_with("/bundles/")) return {};
  // All releases use the same files. Only files in the folder can be requested.
  const std::vector<std::string> bundles =
      m_options.bundles.empty() ? std::vector<std::string>() : Files::List(m_options.bundles);
  if (std::ranges::count(bundles, name) == 0) return Listener::Reply{.status = "404 Not Found"};
  return ServeRange(a_request.Header("range"), Files::Read(m_options.bundles + "/" + name));
}

}  // namespace qorv
