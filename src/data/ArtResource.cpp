/*
 * Looks the number up in GameCache's table and returns its Url.
 */
#include "data/ArtResource.h"

#include "data/GameCache.h"
#include "engine/base/log.h"

std::string ArtUrl(int id) {
  if (const ArtResource* const row = GameCache::ArtResource.Find(id)) return row->Url;
  LogWarning("资源不存在：{}", id);
  return {};
}
