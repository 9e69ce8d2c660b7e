/*
 * Keeps a map of typed values in memory and mirrors it to a SQLite table. Open fills the map from
 * the file, the getters read only the map, and Set and Remove alter the map and note the key in a
 * set of changed keys. Save writes the noted keys in one transaction and forgets them only after
 * the commit. Close saves first, then empties everything. Without a database the values still
 * work, but only in memory.
 */
#include "engine/store/store.h"

#include <sqlite3.h>

#include <map>
#include <variant>

#include "engine/assets/files.h"
#include "engine/base/log.h"

namespace {

using Value = std::variant<int, float, std::string>;

constexpr int patience = 2000;  // milliseconds for another client's lock

// Everything is small, so it is kept in memory; the database is what survives.
std::map<std::string, Value, std::less<>> values;
// Keys whose rows may differ from the map, removed ones included: a key noted here but absent from
// the map means that its row must go.
std::set<std::string, std::less<>> changed;
sqlite3* database;

bool Run(const char* command) {
  char* fault = nullptr;
  if (sqlite3_exec(database, command, nullptr, nullptr, &fault) == SQLITE_OK) return true;
  LogWarning("store: {}", std::string_view(fault ? fault : "unknown fault"));
  sqlite3_free(fault);
  return false;
}

// When preparing fails the pointer stays null; stepping it then reports an error, and finalizing
// it does nothing.
struct Statement {
  sqlite3_stmt* statement = nullptr;
  explicit Statement(const char* text) { sqlite3_prepare_v2(database, text, -1, &statement, nullptr); }
  ~Statement() { sqlite3_finalize(statement); }
};

// The length is asked after the text, because fetching the text may convert the column. Taking it
// from SQLite also keeps texts with zero bytes whole; NULL becomes an empty text.
std::string ColumnText(sqlite3_stmt* row, int column) {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
  return text ? std::string(text, static_cast<size_t>(sqlite3_column_bytes(row, column))) : std::string();
}

bool ReadAll() {
  // Set before the first command, so that this one already waits for a lock.
  sqlite3_busy_timeout(database, patience);
  // The value column has no declared type, so SQLite keeps ints, floats and texts as they were
  // bound, and the type can be read back below.
  if (!Run("PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL; PRAGMA secure_delete=ON;"
           "CREATE TABLE IF NOT EXISTS prefs(key TEXT PRIMARY KEY, value) WITHOUT ROWID;"))
    return false;
  const Statement rows("SELECT key, value FROM prefs");
  int result;
  while ((result = sqlite3_step(rows.statement)) == SQLITE_ROW) {
    std::string key = ColumnText(rows.statement, 0);
    switch (sqlite3_column_type(rows.statement, 1)) {
      case SQLITE_INTEGER:
        values[std::move(key)] = sqlite3_column_int(rows.statement, 1);
        break;
      case SQLITE_FLOAT:
        values[std::move(key)] = static_cast<float>(sqlite3_column_double(rows.statement, 1));
        break;
      default:
        values[std::move(key)] = ColumnText(rows.statement, 1);
    }
  }
  // Any other result means that reading stopped midway; Open then throws away what was read so
  // far.
  return result == SQLITE_DONE;
}

// Whether the file itself is at fault. A lock, a full disk or a folder without rights pass by, and the file stays.
bool IsBroken() {
  // This is the fault of the latest failed call, so it must be asked before the database is
  // closed. SQLITE_ERROR also arises when the file opens but its prefs table lacks the expected
  // columns.
  const int fault = sqlite3_errcode(database);
  return fault == SQLITE_CORRUPT || fault == SQLITE_NOTADB || fault == SQLITE_ERROR;
}

bool WriteRow(const std::string& key) {
  const auto found = values.find(key);
  const Statement row(found == values.end()
                          ? "DELETE FROM prefs WHERE key=?1"
                          : "INSERT INTO prefs VALUES(?1, ?2) ON CONFLICT(key) DO UPDATE SET value=?2");
  // SQLITE_STATIC makes no copy: the key and the text in the map must stay untouched until the
  // statement is finalized, which happens at the end of this function.
  sqlite3_bind_text(row.statement, 1, key.data(), static_cast<int>(key.size()), SQLITE_STATIC);
  if (found != values.end()) {
    if (const int* whole = std::get_if<int>(&found->second)) sqlite3_bind_int(row.statement, 2, *whole);
    if (const float* number = std::get_if<float>(&found->second))
      sqlite3_bind_double(row.statement, 2, static_cast<double>(*number));
    if (const auto* text = std::get_if<std::string>(&found->second))
      sqlite3_bind_text(row.statement, 2, text->data(), static_cast<int>(text->size()), SQLITE_STATIC);
  }
  return sqlite3_step(row.statement) == SQLITE_DONE;
}

template <class T>
const T* Find(std::string_view key) {
  // A value of another type counts as missing: after setting the int 3, GetFloat gives its
  // fallback, while Has says yes.
  const auto found = values.find(key);
  return found != values.end() ? std::get_if<T>(&found->second) : nullptr;
}

template <class T>
void Put(std::string_view key, T value) {
  // Setting the same value of the same type again notes nothing, so it costs no write at the next
  // save.
  if (const T* known = Find<T>(key); known && *known == value) return;
  values.insert_or_assign(std::string(key), std::move(value));
  changed.emplace(key);
}

}  // namespace

void Store::Open(const std::string& file) {
  Close();
  std::error_code none;
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), none);
  // The second round is reached only after a broken file has been moved away, and starts on an
  // empty place.
  for (int attempt = 0; attempt < 2; ++attempt) {
    const bool open = sqlite3_open(file.c_str(), &database) == SQLITE_OK;
    // Other users of the machine have no business in it; its side files take the same rights.
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, none);
    if (open && ReadAll()) return;
    const bool broken = IsBroken();
    sqlite3_close(database);
    database = nullptr;
    values.clear();
    if (!broken) return LogError("the store {} can't be used; nothing will be kept", file);
    // A broken file is kept for whoever wants to look into it, and a new one begun.
    LogWarning("the store {} can't be read and is begun anew", file);
    // The log can hold committed changes of the old file, so it moves along: x.db-wal becomes
    // x.db.broken-wal, the name SQLite looks for beside x.db.broken.
    for (const char* ending : {"", "-wal"}) std::filesystem::rename(file + ending, file + ".broken" + ending, none);
    Files::Remove(file + "-shm");
  }
}

void Store::Close() {
  if (database) {
    Save();
    sqlite3_close(database);
  }
  database = nullptr;
  values.clear();
  changed.clear();
}

bool Store::Has(std::string_view key) { return values.contains(key); }

int Store::GetInt(std::string_view key, int fallback) {
  const int* value = Find<int>(key);
  return value ? *value : fallback;
}

float Store::GetFloat(std::string_view key, float fallback) {
  const float* value = Find<float>(key);
  return value ? *value : fallback;
}

std::string Store::GetText(std::string_view key, std::string_view fallback) {
  const std::string* value = Find<std::string>(key);
  return value ? *value : std::string(fallback);
}

void Store::Set(std::string_view key, int value) { Put(key, value); }
void Store::Set(std::string_view key, float value) { Put(key, value); }
void Store::Set(std::string_view key, std::string_view value) { Put(key, std::string(value)); }

void Store::Remove(std::string_view key) {
  const auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  // Noted although it is gone from the map, so that Save deletes the row.
  changed.emplace(key);
}

void Store::Save() {
  if (!database || changed.empty()) return;
  // Takes the write lock at once, so waiting for another client happens here and not between rows.
  // On failure the changed keys stay noted.
  if (!Run("BEGIN IMMEDIATE")) return;
  if (std::all_of(changed.begin(), changed.end(), WriteRow) && Run("COMMIT")) {
    changed.clear();
    return;
  }
  // The next save tries again.
  LogError("store: not saved");
  // Some faults make SQLite roll back by itself; autocommit is then on again, and a second
  // rollback would fail.
  if (!sqlite3_get_autocommit(database)) Run("ROLLBACK");
}
