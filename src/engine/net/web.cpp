/*
 * Runs web requests with libcurl, one detached thread for each, and passes their end on to the
 * main thread. Get, Post and Put fill a State through Prepare and then call Begin, whose thread
 * runs Perform and sets `done` last. The State is shared by the thread and by the copies of the
 * request. Its results are plain fields, so the accessors look at `done` before they read them.
 * Callbacks given to Then wait in the State under its mutex until the thread ends, or are posted
 * at once if it has ended.
 */
#include "engine/net/web.h"

#include <curl/curl.h>

#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>

#include "engine/assets/files.h"
#include "engine/base/text.h"
#include "engine/scene/routine.h"

// Address, options and what is sent must be complete before Begin, because the thread reads them
// without a lock.
struct WebRequest::State {
  std::string address;
  Options options;
  Bytes sent;
  bool sends = false, replaces = false;  // POST or PUT

  // These are atomic because both sides use them while the transfer runs: the thread writes
  // progress and `done`, the caller sets `cancelled`.
  std::atomic<bool> done = false, cancelled = false;
  std::atomic<float> progress = 0;
  // Written by the thread without a lock and readable from outside only once `done` is true.
  bool answered = false, whole = false, tooLong = false;
  int status = 0;
  std::string error;
  Bytes body;

  std::mutex mutex;
  std::vector<std::function<void()>> waiting;  // what Then was given before the end
};

namespace {

std::atomic<bool> needsHttps = false;

struct Transfer {
  WebRequest::State& state;
  std::FILE* file = nullptr;
  int64_t received = 0;
};

// curl calls this for each piece of the answer. A return value other than the size of the piece
// makes curl end the transfer, which is how the limit and a failed write stop it. With a limit of
// 1000, pieces of 600 and 400 pass, and one more byte ends it. Bytes from before a resume don't
// count.
size_t Take(char* data, size_t size, size_t count, void* user) {
  auto& transfer = *static_cast<Transfer*>(user);
  const size_t bytes = size * count;
  transfer.received += static_cast<int64_t>(bytes);
  transfer.state.tooLong = transfer.received > transfer.state.options.limit;
  if (transfer.state.tooLong) return 0;
  if (transfer.file) return std::fwrite(data, 1, bytes, transfer.file);
  transfer.state.body.insert(transfer.state.body.end(), data, data + bytes);
  return bytes;
}

// Counts the part that was there before: resuming at 600 with 100 of the remaining 400 received
// gives 700 / 1000 = 0.7. The total is 0 while the length is unknown, and progress then stays as
// it was. Returning 1 makes curl abort, so a cancelled request ends here.
int Follow(void* user, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
  auto& state = static_cast<Transfer*>(user)->state;
  const auto before = static_cast<curl_off_t>(state.options.resumeFrom);
  if (total > 0) state.progress = static_cast<float>(now + before) / static_cast<float>(total + before);
  return state.cancelled ? 1 : 0;
}

std::FILE* OpenOwn(const std::string& file, const char* mode) {
  if (!Files::IsOwn(file)) return nullptr;
  // An error here needs no handling of its own: without the folder fopen fails too, and the caller
  // gets null.
  std::error_code none;
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), none);
  return std::fopen(file.c_str(), mode);
}

// Compares the host as curl parses it, so a name such as "localhost.example.com" doesn't count. An
// address that can't be parsed leaves the host empty and gives false.
bool IsThisMachine(const std::string& address) {
  CURLU* const parts = curl_url();
  char* host = nullptr;
  curl_url_set(parts, CURLUPART_URL, address.c_str(), 0);
  curl_url_get(parts, CURLUPART_HOST, &host, 0);
  const std::string name = host ? host : "";
  curl_free(host);
  curl_url_cleanup(parts);
  return name == "127.0.0.1" || name == "localhost";
}

// Blocks until the transfer ends, so it belongs on the request's own thread. If the target file
// can't be opened it returns before any traffic, with status 0 and only the error set.
void Perform(WebRequest::State& state) {
  CURL* curl = curl_easy_init();
  Transfer transfer{state};
  const WebRequest::Options& options = state.options;
  if (!options.toFile.empty()) {
    transfer.file = OpenOwn(options.toFile, options.resumeFrom > 0 ? "ab" : "wb");
    if (!transfer.file) {
      state.error = "can't write " + options.toFile;
      curl_easy_cleanup(curl);
      return;
    }
  }
  curl_slist* headers = nullptr;
  for (const auto& [name, value] : options.headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
  // curl_easy_setopt is variadic and converts nothing, so each number must already have the type
  // curl reads: hence 1L and the casts to long and curl_off_t.
  const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
  char fault[CURL_ERROR_SIZE] = "";
  set(CURLOPT_ERRORBUFFER, fault);
  set(CURLOPT_URL, state.address.c_str());
  set(CURLOPT_PROTOCOLS_STR, needsHttps && !IsThisMachine(state.address) ? "https,file" : "http,https,file");
  set(CURLOPT_REDIR_PROTOCOLS_STR, needsHttps ? "https" : "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 5L);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_HTTPHEADER, headers);
  set(CURLOPT_WRITEFUNCTION, Take);
  set(CURLOPT_WRITEDATA, &transfer);
  set(CURLOPT_XFERINFOFUNCTION, Follow);
  set(CURLOPT_XFERINFODATA, &transfer);
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_CONNECTTIMEOUT, 10L);
  if (options.timeout > 0) set(CURLOPT_TIMEOUT_MS, static_cast<long>(options.timeout * 1000));
  // curl takes whole seconds here and 0 would switch the check off, so 0.5 is cut to 0 and then
  // raised to 1.
  if (options.stallTimeout > 0) {
    constexpr long Least = 100;  // bytes a second: one now and then would go on for ever
    set(CURLOPT_LOW_SPEED_LIMIT, Least);
    set(CURLOPT_LOW_SPEED_TIME, std::max(1L, static_cast<long>(options.stallTimeout)));
  }
  // The offset matches the "ab" mode above: only the missing end is asked for, and it is appended.
  if (options.resumeFrom > 0) set(CURLOPT_RESUME_FROM_LARGE, static_cast<curl_off_t>(options.resumeFrom));
  // curl doesn't copy these bytes, so `sent` must stay unchanged until the transfer is over. A PUT
  // goes out as a POST with only the method's name replaced.
  if (state.sends) {
    set(CURLOPT_POST, 1L);
    if (state.replaces) set(CURLOPT_CUSTOMREQUEST, "PUT");
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(state.sent.size()));
    set(CURLOPT_POSTFIELDS, reinterpret_cast<const char*>(state.sent.data()));
  }
  const CURLcode result = curl_easy_perform(curl);
  long status = 0;
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  const bool isFile = state.address.starts_with("file:");
  // File addresses have no response code, so a successful read is given 200 to let Ok treat both
  // kinds alike.
  state.status = isFile && result == CURLE_OK ? 200 : static_cast<int>(status);
  state.answered = state.status != 0;
  state.whole = result == CURLE_OK;
  if (result != CURLE_OK) state.error = *fault ? fault : curl_easy_strerror(result);
  // Buffered bytes may reach the disk only on closing, so a failure here also means that the file
  // isn't whole.
  if (transfer.file && std::fclose(transfer.file) != 0) {
    state.whole = false;
    state.error = "can't write " + options.toFile;
  }
  curl_slist_free_all(headers);
  curl_easy_cleanup(curl);
}

std::shared_ptr<WebRequest::State> Begin(std::shared_ptr<WebRequest::State> state) {
  // A static is initialised once even when several threads arrive together, so curl is set up
  // before the first transfer starts.
  static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)started;
  // The thread holds its own reference, so the State outlives a request that its caller has
  // dropped.
  std::thread([state] {
    if (!state->cancelled) Perform(*state);
    std::vector<std::function<void()>> waiting;
    {
      // Setting `done` and taking the callbacks under one lock means that Then either adds to the
      // list before it is taken or sees `done` and posts by itself. No callback is lost or called
      // twice.
      const std::lock_guard lock(state->mutex);
      state->progress = 1;
      state->done = true;
      waiting.swap(state->waiting);
    }
    for (auto& call : waiting) OnMainThread(std::move(call));
  }).detach();
  return state;
}

}  // namespace

static std::shared_ptr<WebRequest::State> Prepare(const std::string& address, WebRequest::Options options) {
  auto state = std::make_shared<WebRequest::State>();
  state->address = Replace(address, " ", "%20");
  state->options = std::move(options);
  return state;
}

WebRequest WebRequest::Get(const std::string& address, Options options) {
  WebRequest request;
  request.state = Begin(Prepare(address, std::move(options)));
  return request;
}

WebRequest WebRequest::Post(const std::string& address, Bytes body, Options options) {
  WebRequest request;
  request.state = Prepare(address, std::move(options));
  request.state->sends = true;
  request.state->sent = std::move(body);
  Begin(request.state);
  return request;
}

WebRequest WebRequest::Put(const std::string& address, Bytes body, Options options) {
  WebRequest request;
  // Without this curl would label the body as a web form.
  options.headers.emplace_back("Content-Type", "text/plain");
  request.state = Prepare(address, std::move(options));
  request.state->sends = request.state->replaces = true;
  request.state->sent = std::move(body);
  Begin(request.state);
  return request;
}

void WebRequest::RequireHttps() { needsHttps = true; }

// A request that was never started counts as done, with progress 1, but not as answered or Ok.
bool WebRequest::Done() const { return !state || state->done; }
float WebRequest::Progress() const { return state ? state->progress.load() : 1; }
bool WebRequest::Answered() const { return state && state->done && state->answered; }
int WebRequest::Status() const { return state && state->done ? state->status : 0; }
bool WebRequest::Ok() const { return Answered() && state->whole && state->status >= 200 && state->status < 300; }
bool WebRequest::IsTooLong() const { return state && state->done && state->tooLong; }
std::string WebRequest::Error() const { return state && state->done ? state->error : std::string(); }

const Bytes& WebRequest::Body() const {
  static const Bytes none;
  return state && state->done ? state->body : none;
}

std::string WebRequest::Text() const { return {Body().begin(), Body().end()}; }

// Only sets a flag, which the thread sees before it starts or at curl's next progress call. The
// request still becomes done, and its callbacks still run.
void WebRequest::Cancel() {
  if (state) state->cancelled = true;
}

void WebRequest::Then(const Tracked& owner, std::function<void(WebRequest)> call) {
  if (!state) return;
  // The owner is checked when the callback runs, as it may go while the request is under way. The
  // copied request keeps the State alive while the callback waits inside that same State; the swap
  // in Begin ends this circle.
  auto deliver = [mark = LifeMark(owner), call = std::move(call), request = *this] {
    if (!mark.Over()) call(request);
  };
  {
    const std::lock_guard lock(state->mutex);
    if (!state->done) {
      state->waiting.push_back(std::move(deliver));
      return;
    }
  }
  OnMainThread(std::move(deliver));
}

// Works byte by byte, so "a b/c" becomes "a%20b%2Fc" and a UTF-8 letter of two bytes becomes two
// escapes. The cast to uint8_t keeps bytes above 127 from turning negative.
std::string EscapeQuery(std::string_view text) {
  std::string out;
  for (const char c : text) {
    const bool plain =
        (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || Contains("-_.~", {&c, 1});
    if (plain)
      out += c;
    else
      out += Format("%{:X2}", static_cast<int>(static_cast<uint8_t>(c)));
  }
  return out;
}

// Splits first, since EscapeQuery would turn "/" into "%2F": "my maps/a b" becomes
// "my%20maps/a%20b".
std::string EscapePath(std::string_view path) {
  std::vector<std::string> pieces;
  for (const std::string_view piece : Split(path, "/")) pieces.push_back(EscapeQuery(piece));
  return Join(pieces, "/");
}
