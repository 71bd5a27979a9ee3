/*
 * Accepts connections on one thread and serves each on a thread of its own, with one request and
 * one reply. A request is read, checked for its origin, recorded and compared with the faults, and
 * then goes to the handler or to a simulated fault. Threads and callers share the state under
 * m_lock, and m_changed wakes the waiting ones when a request arrives, a call is released or the
 * listener stops. The destructor joins the threads before the members are destroyed.
 */
#include "server/Listener.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <optional>
#include <stdexcept>
#include <system_error>

namespace qorv {

// --- Requests ---

std::string Listener::Request::Header(const std::string& a_name) const {
  // Names are stored in lower case, so a_name must be in lower case too. A missing header looks
  // the same as an empty one.
  const auto found = headers.find(a_name);
  return found == headers.end() ? "" : found->second;
}

bool Listener::Request::IsCall(std::string_view a_call) const {
  const std::string path = Path();
  // The match must start at a path segment: "/x/ProcessBatch" matches "ProcessBatch" and
  // "x/ProcessBatch", but not "Batch".
  return path.ends_with(a_call) && (path.size() == a_call.size() || path[path.size() - a_call.size() - 1] == '/');
}

static int HexDigit(char a_sign) {
  if (a_sign >= '0' && a_sign <= '9') return a_sign - '0';
  // Setting this bit turns upper-case letters into lower-case ones: 'B' (0x42) becomes 'b' (0x62),
  // which gives 11.
  const char small = static_cast<char>(a_sign | 0x20);
  return small >= 'a' && small <= 'f' ? small - 'a' + 10 : -1;
}

static std::string Decode(std::string_view a_text) {
  std::string text;
  for (size_t i = 0; i < a_text.size(); ++i) {
    // "%41" becomes 'A' (4 * 16 + 1 = 65). An incomplete or invalid code, such as "%4" at the end
    // or "%zz", stays as it is.
    const bool isCode =
        a_text[i] == '%' && i + 2 < a_text.size() && HexDigit(a_text[i + 1]) >= 0 && HexDigit(a_text[i + 2]) >= 0;
    if (isCode) {
      text += static_cast<char>(HexDigit(a_text[i + 1]) * 16 + HexDigit(a_text[i + 2]));
      i += 2;
    } else {
      text += a_text[i] == '+' ? ' ' : a_text[i];
    }
  }
  return text;
}

static void ReadFields(std::string_view a_form, std::map<std::string, std::string>& a_fields) {
  while (!a_form.empty()) {
    const std::string_view field = a_form.substr(0, a_form.find('&'));
    // The last field has no '&' behind it, so the minimum keeps the removal within the text.
    a_form.remove_prefix(std::min(field.size() + 1, a_form.size()));
    // Without '=', the whole field is the name and the value is empty. The fields are split before
    // decoding, so that an encoded '&' or '=' remains part of its value.
    const size_t equals = std::min(field.find('='), field.size());
    a_fields[Decode(field.substr(0, equals))] = Decode(field.substr(std::min(equals + 1, field.size())));
  }
}

std::map<std::string, std::string> Listener::Request::Fields() const {
  std::map<std::string, std::string> fields;
  const size_t query = target.find('?');
  if (query != std::string::npos) ReadFields(std::string_view(target).substr(query + 1), fields);
  // The form is read after the query, so its value replaces one of the same name in the query.
  if (Header("content-type").starts_with("application/x-www-form-urlencoded")) ReadFields(body, fields);
  return fields;
}

std::string Listener::Encode(std::string_view a_text) {
  constexpr char c_digits[] = "0123456789ABCDEF";
  std::string text;
  for (const char sign : a_text) {
    // std::isalnum must not get negative values, and the digits below need an index from 0 to 15.
    // The byte 0xC3 becomes "%C3".
    const auto byte = static_cast<unsigned char>(sign);
    const bool isPlain = (byte < 0x80 && std::isalnum(byte)) || sign == '-' || sign == '_' || sign == '.';
    if (isPlain) {
      text += sign;
    } else {
      text += {'%', c_digits[byte / 16], c_digits[byte % 16]};
    }
  }
  return text;
}

// --- Connections ---

Listener::Channel::~Channel() {
  ::close(m_socket);
}
long Listener::Channel::Read(char* a_bytes, size_t a_size) {
  return ::recv(m_socket, a_bytes, a_size, 0);
}
long Listener::Channel::Write(const char* a_bytes, size_t a_size) {
  // Without MSG_NOSIGNAL, writing to a connection that the client has closed would raise SIGPIPE,
  // which ends the process by default.
  return ::send(m_socket, a_bytes, a_size, MSG_NOSIGNAL);
}

Listener::Listener(Handler a_handler, int a_port, Opener a_open)
    : m_handler(std::move(a_handler)),
      m_open(std::move(a_open)),
      m_socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  if (!m_open) m_open = [](int a_socket) { return std::make_unique<Channel>(a_socket); };
  // Allows binding the port again soon after a restart, while old connections are still in the
  // TIME_WAIT state.
  const int reuse = 1;
  ::setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(a_port));
  // Binds to the loopback address only, so other devices cannot connect.
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  auto* general = reinterpret_cast<sockaddr*>(&address);
  // If the constructor throws, the destructor does not run, so the socket must be closed here.
  if (::bind(m_socket, general, size) != 0 || ::listen(m_socket, 200) != 0) {
    ::close(m_socket);
    throw std::runtime_error("Cannot listen on port " + std::to_string(a_port) + ".");
  }
  ::getsockname(m_socket, general, &size);
  // For port 0, the system has chosen the port in bind, so the real number is read back.
  // IsCrossSite and Address need it.
  m_port = ntohs(address.sin_port);
  // The thread starts last because it uses the socket, the port and the callbacks.
  m_thread = std::thread([this] { Listen(); });
}

Listener::~Listener() {
  {
    const std::lock_guard lock(m_lock);
    // Set under the lock, so that no thread can miss it between checking its condition and
    // starting to wait.
    m_isStopping = true;
    for (const Connection& connection : m_connections) {
      // Wakes threads that are blocked in reading or writing. The number of a finished
      // connection's socket may already belong to something else, so it is left alone.
      if (!connection.isOver) ::shutdown(connection.socket, SHUT_RDWR);
    }
    m_changed.notify_all();
  }
  ::shutdown(m_socket, SHUT_RDWR);
  // Listen joins the connection threads before it returns, so no thread uses the members after
  // this line. The lock must be free by now, because those threads need it to finish.
  m_thread.join();
  ::close(m_socket);
}

std::string Listener::Address(const std::string& a_path, const std::string& a_scheme) const {
  return a_scheme + "://127.0.0.1:" + std::to_string(m_port) + a_path;
}

static bool HasInput(int a_socket, int a_milliseconds) {
  pollfd input{a_socket, POLLIN, 0};
  int count;
  // A signal can interrupt poll, which is no result, so the call is repeated. A negative time
  // waits without limit.
  do count = ::poll(&input, 1, a_milliseconds);
  while (count < 0 && errno == EINTR);
  return count > 0;
}

size_t Listener::Calls() const {
  const std::lock_guard lock(m_lock);
  // Time 0 only checks whether a connection is waiting to be accepted, and does not block while
  // the lock is held.
  return m_calls + (HasInput(m_socket, 0) ? 1 : 0);
}

void Listener::Listen() {
  while (HasInput(m_socket, -1)) {
    std::list<Connection> over;
    std::unique_lock lock(m_lock);  // otherwise a call could be neither pending nor counted for a moment
    if (m_isStopping) break;
    // Child processes must not inherit the port or a connection.
    const int socket = ::accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC);
    if (socket < 0) {  // usually because there are too many open files
      // The connection is still pending, so poll would return at once and the loop would spin. The
      // wait also frees the lock, so that other connections can end and the destructor can stop
      // the pause.
      m_changed.wait_for(lock, std::chrono::milliseconds(50), [this] { return m_isStopping; });
      continue;
    }
    // A connection is closed if its client neither sends nor reads anything for this time.
    constexpr timeval c_timeout{.tv_sec = 30, .tv_usec = 0};
    ::setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &c_timeout, sizeof c_timeout);
    ::setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &c_timeout, sizeof c_timeout);
    // Counted before the request is read. The connection's thread takes it back if no valid
    // request arrives.
    ++m_calls;
    for (auto at = m_connections.begin(); at != m_connections.end();) {
      const auto next = std::next(at);
      // Splicing moves the element to the other list, so its successor had to be taken first.
      if (at->isOver) over.splice(over.end(), m_connections, at);
      at = next;
    }
    // Joining under the lock cannot deadlock: a thread sets isOver while it holds the lock, and
    // needs it no more after releasing it.
    for (Connection& connection : over) connection.thread.join();
    // The thread keeps a reference to this element, so the container must not move its elements. A
    // std::list never does.
    Connection& connection = m_connections.emplace_back();
    connection.socket = socket;
    try {
      connection.thread = std::thread([this, &connection] {
        std::unique_ptr<Channel> channel = m_open(connection.socket);
        const bool isCall = HandleConnection(*channel);
        // Held until the socket is closed, so the destructor sees either an open socket or isOver.
        const std::lock_guard end(m_lock);
        if (!isCall) --m_calls;
        connection.isOver = true;  // before the socket is closed and its number can be reused
        channel.reset();
      });
    } catch (const std::system_error&) {  // too many threads
      ::close(socket);
      m_connections.pop_back();
      --m_calls;
    }
  }
  // The lock was released when the loop ended, so the remaining threads can finish.
  for (Connection& connection : m_connections) connection.thread.join();
}

bool Listener::HandleConnection(Channel& a_channel) {
  Request request;
  Reply reply;
  if (!ReadRequest(a_channel, request, reply)) {
    // The status is still "200 OK" if the client has closed the connection or timed out. Then
    // there is nobody to answer.
    if (reply.status != "200 OK") Send(a_channel, reply);
    return false;
  }
  // Checked before NextFault, so a refused request is neither recorded nor counted for a fault.
  if (IsCrossSite(request)) {
    Send(a_channel, {.status = "403 Forbidden"});
    return false;
  }
  if (const std::optional<Fault> fault = NextFault(request)) {
    reply = ReplyWithFault(*fault, request);
  } else {
    reply = m_handler(request);
  }
  Send(a_channel, reply);
  return true;
}

static void ReadHead(const std::string& a_head, Listener::Request& a_request) {
  const size_t blank = std::min(a_head.find(' '), a_head.size());
  a_request.method = a_head.substr(0, blank);
  const size_t target = std::min(blank + 1, a_head.size());
  a_request.target = a_head.substr(target, a_head.find(' ', target) - target);
  // a_head must end with "\r\n", as ReadRequest passes it. Otherwise find would fail, and adding 2
  // to npos would wrap around to 1.
  for (size_t at = a_head.find("\r\n") + 2; at < a_head.size(); at = a_head.find("\r\n", at) + 2) {
    const size_t end = a_head.find("\r\n", at);
    const size_t colon = a_head.find(':', at);
    // In a line without a colon, the search finds one in a later line or none at all. Both are
    // behind the end, so the line is skipped.
    if (colon >= end) continue;
    std::string name = a_head.substr(at, colon - at);
    std::ranges::transform(name, name.begin(), [](unsigned char a_sign) { return std::tolower(a_sign); });
    // For an empty value, the search stops at the "\r" of the line end, so `value` equals `end`.
    const size_t value = std::min(a_head.find_first_not_of(' ', colon + 1), end);
    a_request.headers[name] = a_head.substr(value, end - value);
  }
}

static size_t ContentLength(const Listener::Request& a_request) {
  const std::string text = a_request.Header("content-length");
  size_t length = 0;
  for (const char sign : text) {
    // Checking the size before each multiplication keeps the length below 84 million, so it cannot
    // overflow. The npos for invalid text exceeds c_maxBytes, so ReadRequest refuses it like a
    // body that is too large. A missing header counts as 0.
    if (sign < '0' || sign > '9' || length > Listener::c_maxBytes) return std::string::npos;
    length = length * 10 + static_cast<size_t>(sign - '0');
  }
  return length;
}

bool Listener::ReadRequest(Channel& a_channel, Request& a_request, Reply& a_refusal) const {
  std::string text;
  size_t head = std::string::npos;
  size_t length = 0;
  // The length is known only once the head is complete. The 4 stands for the blank line "\r\n\r\n"
  // between head and body.
  while (head == std::string::npos || text.size() < head + 4 + length) {
    char bytes[16384];
    const long count = a_channel.Read(bytes, sizeof bytes);
    if (count <= 0) return false;
    text.append(bytes, static_cast<size_t>(count));
    if (head == std::string::npos) {
      head = text.find("\r\n\r\n");
      // The end of the head can be split between two reads, so the search covers the whole text
      // each time.
      if (head == std::string::npos && text.size() <= c_maxBytes) continue;
      if (head != std::string::npos) {
        ReadHead(text.substr(0, head + 2), a_request);
        length = ContentLength(a_request);
      }
      if (head == std::string::npos || length > c_maxBytes) {
        a_refusal.status = "413 Content Too Large";
        return false;
      }
      constexpr std::string_view c_continue = "HTTP/1.1 100 Continue\r\n\r\n";
      // A client that sends Expect may hold back the body until it gets this interim response.
      if (!a_request.Header("expect").empty()) a_channel.Write(c_continue.data(), c_continue.size());
    }
  }
  a_request.body = text.substr(head + 4, length);
  return true;
}

// Any web page can make a browser send requests to a local port, but it cannot hide the Host and Sec-Fetch-Site
// headers, nor the Origin header of a POST request. Old browsers do not send Sec-Fetch-Site; GameServer::Route limits
// what GET requests may do.
bool Listener::IsCrossSite(const Request& a_request) const {
  const std::string host = a_request.Header("host");
  const std::string port = ":" + std::to_string(m_port);
  const std::string from = a_request.Header("sec-fetch-site");  // "none": the user has opened the address
  return a_request.headers.contains("origin") || (!from.empty() && from != "none" && from != "same-origin") ||
         (host != "127.0.0.1" + port && host != "localhost" + port);
}

void Listener::Send(Channel& a_channel, const Reply& a_reply) {
  if (a_reply.status.empty()) return;
  // Content-Length is the full size even if breakAfter cuts the body, so the client can notice the
  // loss. With 10 bytes and breakAfter 4, it announces 10 and sends 4.
  const std::string text = "HTTP/1.1 " + a_reply.status + "\r\n" + a_reply.headers +
                           "Connection: close\r\nContent-Length: " + std::to_string(a_reply.body.size()) + "\r\n\r\n" +
                           a_reply.body.substr(0, a_reply.breakAfter);
  // One write may accept only a part of the text, so the rest is sent in further rounds.
  for (size_t sent = 0; sent < text.size();) {
    const long count = a_channel.Write(text.data() + sent, text.size() - sent);
    if (count <= 0) return;
    sent += static_cast<size_t>(count);
  }
}

// --- Faults ---

void Listener::Disturb(Fault a_fault) {
  const std::lock_guard lock(m_lock);
  m_faults.push_back({std::move(a_fault)});
}

void Listener::Release(const std::string& a_call) {
  const std::lock_guard lock(m_lock);
  // New calls are appended, so the first match has waited longest. Released calls whose threads
  // have not woken yet are skipped, so two releases in a row free two calls.
  const auto held = std::ranges::find_if(
      m_held, [&](const Held& a_held) { return !a_held.isReleased && a_held.call.ends_with(a_call); });
  if (held != m_held.end()) {
    held->isReleased = true;
  } else {
    // Remembers a release that comes before its call, so a test need not wait for the call first.
    // Each entry frees one call.
    m_releasedAhead.push_back(a_call);
  }
  // Threads wait on this condition for different reasons, so all of them must check again.
  m_changed.notify_all();
}

void Listener::Reset() {
  const std::lock_guard lock(m_lock);
  m_faults.clear();
  m_requests.clear();
  // The elements are not erased here, because each waiting thread still uses its own and removes
  // it after waking.
  for (Held& held : m_held) held.isReleased = true;
  m_changed.notify_all();
}

std::vector<Listener::Request> Listener::Requests(const std::string& a_call) const {
  const std::lock_guard lock(m_lock);
  std::vector<Request> found;
  for (const Request& request : m_requests) {
    if (a_call.empty() || request.IsCall(a_call)) found.push_back(request);
  }
  return found;
}

bool Listener::WaitFor(const std::string& a_call, size_t a_times) const {
  std::unique_lock lock(m_lock);
  // The condition is checked before waiting, so requests that have already arrived count too.
  return m_changed.wait_for(lock, std::chrono::seconds(10), [&] {
    const auto isCall = [&](const Request& a_request) { return a_request.IsCall(a_call); };
    return static_cast<size_t>(std::ranges::count_if(m_requests, isCall)) >= a_times;
  });
}

std::optional<Fault> Listener::NextFault(const Request& a_request) {
  const std::lock_guard lock(m_lock);
  constexpr size_t c_maxRequests = 10000;
  // Recorded before the call is processed, so WaitFor also sees calls that are delayed, held or
  // ignored.
  m_requests.push_back({a_request.method, a_request.Path(), {}, {}});
  if (m_requests.size() > c_maxRequests) m_requests.pop_front();
  m_changed.notify_all();
  std::optional<Fault> found;
  for (ActiveFault& active : m_faults) {
    const Fault& fault = active.fault;
    if (!a_request.IsCall(fault.call)) continue;
    // Counts for each matching fault, even if an earlier one is applied. With from = 2 and times =
    // 2, the second and third calls are affected, but not the first and fourth.
    ++active.seen;
    if (!found && active.seen >= fault.from && active.seen < fault.from + fault.times) found = fault;
  }
  // Returns a copy, because Disturb or Reset can change the list once the lock is free.
  return found;
}

Listener::Reply Listener::ReplyWithFault(const Fault& a_fault, const Request& a_request) {
  switch (a_fault.what) {
    case Fault::Delay:
      // Ends early when the listener stops, so that the destructor does not have to wait for the
      // whole delay.
      WaitFor(a_fault.seconds);
      return m_handler(a_request);
    case Fault::Code:
      return {.status = std::to_string(a_fault.code) + " Disturbed"};
    case Fault::Text:
      return {.headers = "Content-Type: application/json\r\n", .body = a_fault.text};
    case Fault::Truncate: {
      Reply reply = m_handler(a_request);
      reply.breakAfter = a_fault.bytes;
      return reply;
    }
    case Fault::Refuse:
      return {.headers = "Content-Type: application/json\r\n",
              .body = R"({"status":)" + std::to_string(a_fault.code) + R"(,"statusMessage":"Disturbed","result":")" +
                      a_fault.text + R"("})"};
    case Fault::Ignore:
      // More than eleven days, so in practice the connection stays open until the listener stops.
      WaitFor(1e6);
      break;
    case Fault::LoseResponse:
      m_handler(a_request);
      break;
    case Fault::Hold: {
      // The handler runs before the wait, so its changes are already in effect while the client
      // has no response. HoldRequest does it the other way round.
      Reply reply = m_handler(a_request);
      WaitForRelease(a_request);
      return reply;
    }
    case Fault::HoldRequest:
      WaitForRelease(a_request);
      return m_handler(a_request);
  }
  // Send writes nothing for an empty status, so the client only sees the connection close.
  return {.status = ""};
}

void Listener::WaitFor(double a_seconds) {
  std::unique_lock lock(m_lock);
  m_changed.wait_for(lock, std::chrono::duration<double>(a_seconds), [this] { return m_isStopping; });
}

void Listener::WaitForRelease(const Request& a_request) {
  std::unique_lock lock(m_lock);
  const auto isThis = [&](const std::string& a_call) { return a_request.IsCall(a_call); };
  const auto ahead = std::ranges::find_if(m_releasedAhead, isThis);
  if (ahead != m_releasedAhead.end()) {
    // Uses up the early release, so that the next call of this name is held again.
    m_releasedAhead.erase(ahead);
    return;
  }
  // List iterators stay valid while other threads add or remove their own entries during the wait.
  const auto held = m_held.insert(m_held.end(), {a_request.Path()});
  m_changed.wait(lock, [&] { return m_isStopping || held->isReleased; });
  m_held.erase(held);
}

}  // namespace qorv
