/*
 * Builds a struct from a GameObject by walking the fields that its Type describes. ConvertObject
 * makes a fresh instance and has UpdateValue fill the fields that the object contains; structs and
 * lists within lead back to ConvertObject, so nested data is read the same way.
 */
#include "fight/link/FightLinkUpdater.h"

#include "engine/base/guard.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

std::shared_ptr<void> FightLinkUpdater::ConvertObject(const Type& type, const GameObject& obj) {
  void* const place = operator new(type.size);
  type.construct(place);
  // The deleter holds the type by reference, so the type has to outlive the instance.
  const std::shared_ptr<void> instance(place, [&type](void* made) {
    type.destroy(made);
    operator delete(made);
  });
  // A field that the object lacks keeps what construct gave it, without the error that UpdateValue
  // logs when called directly.
  for (const Field& field : type.fields)
    if (obj.Has(field.name)) UpdateValue(instance.get(), type, obj, field.name);
  return instance;
}

void FightLinkUpdater::UpdateValue(void* instance, const Type& type, const GameObject& obj, std::string_view name) {
  if (!obj.Has(name)) return LogError("不存在数据: {0}", name);
  const Field* const field = type.Find(name);
  if (!field) return;
  void* const value = static_cast<char*>(instance) + field->offset;
  const Type& kind = field->type();
  Guarded(name, [&] {
    switch (kind.kind) {
      case Kind::Bool:
        return void(FromJson(kind, value, obj.GetBool(name)));
      case Kind::Int:
      case Kind::Unsigned:
      case Kind::Enum:
        return void(FromJson(kind, value, obj.GetInt(name)));
      case Kind::Float:
        return void(FromJson(kind, value, kind.size == sizeof(double) ? obj.GetDouble(name) : obj.GetFloat(name)));
      case Kind::Text:
        return void(FromJson(kind, value, obj.GetText(name)));
      case Kind::List:
        return UpdateArray(value, kind, obj.GetObjects(name));
      case Kind::Struct: {
        const GameObject::Ptr inner = obj.GetObject(name);
        LogInfo("{}", inner->Keys().size());
        return kind.assign(value, ConvertObject(kind, *inner).get());
      }
      default:
        return;
    }
  });
}

void FightLinkUpdater::UpdateArray(void* list, const Type& listType, const std::vector<GameObject::Ptr>& arr) {
  listType.resize(list, 0);
  for (const GameObject::Ptr& element : arr) {
    LogInfo("{}", arr.size());
    // Null elements leave no gap: of three with a null in the middle, the list gets two.
    if (!element) continue;
    const size_t last = listType.count(list);
    listType.resize(list, last + 1);
    const Type& item = listType.element();
    item.assign(listType.item(list, last), ConvertObject(item, *element).get());
  }
}
