// What nearly every source includes. Only sources that are worked on (WORK_ON) get it precompiled.
#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"
#include "foundation/log.h"
