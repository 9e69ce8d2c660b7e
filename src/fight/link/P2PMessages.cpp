/*
 * Keeps users by name, and turns messages into JSON text and back, with the type's name as the key
 * around the fields.
 */
#include "fight/link/P2PMessages.h"

#include "engine/base/json.h"
#include "engine/base/text.h"

void UserCollection::Add(User user) { users.push_back(std::move(user)); }

// Add lets a name in twice, and Find gives the first, so one call takes out one user.
void UserCollection::Remove(std::string_view userName) {
  if (const User* const user = Find(userName)) users.erase(users.begin() + (user - users.data()));
}

// The pointer holds only until the next Add or Remove, as either may move the users.
const User* UserCollection::Find(std::string_view userName) const {
  const auto user = std::ranges::find(users, Lower(userName), [](const User& one) { return Lower(one.userName); });
  return user == users.end() ? nullptr : &*user;
}

// The kind of the message, and its fields.
std::vector<uint8_t> FormatterHelper::Serialize(const Object& object) {
  const std::string text = std::visit(
      []<class Message>(const Message& message) {
        return Json::Of({{std::string(TypeName<Message>()), Write(message)}}).Text();
      },
      object);
  return {text.begin(), text.end()};
}

std::optional<FormatterHelper::Object> FormatterHelper::Deserialize(std::span<const uint8_t> bytes) {
  const std::optional<Json> json = Json::Parse({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  std::optional<Object> object;
  const auto readAs = [&]<class Message>(Message message) {
    const Json* const fields = json ? json->Find(TypeName<Message>()) : nullptr;
    if (fields && Read(*fields, message)) object = std::move(message);
  };
  // The null pointer only carries the list of types; each is tried in turn, and when none fits the
  // result stays empty.
  [&]<class... Messages>(std::variant<Messages...>*) { (readAs(Messages()), ...); }(static_cast<Object*>(nullptr));
  return object;
}
