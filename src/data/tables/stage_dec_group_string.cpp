#include "data/tables/stage_dec_group_string.h"

namespace {

const TableFile<StageDecGroupString> file("stage_dec_group_string");

}  // namespace

void StageDecGroupString::read(Cells& row) {
  row.read(id, 0, 9999);
  row.text(dec, "desc");
}
