// The events of Children's Day: a run of some days with tasks for each, and cards that lie in pairs.
#pragma once

struct ActivityCondition;

namespace host {

class Purse;
struct EventRecord;

void BeginChildrensDay(Purse& purse);  // nothing has been run, and the cards lie anew
bool IsForAnotherDay(const ActivityCondition& task);
void RunOn(EventRecord& record, const ActivityCondition& task);  // by what it brings in kilometres

}  // namespace host
