#include "engine/navigation/NavMeshPath.h"

static const Class<NavMeshPathStatus> s_Status("NavMeshPathStatus", [](Builder<NavMeshPathStatus>& c) {
    c.Value("PathComplete", NavMeshPathStatus::Complete);
    c.Value("PathPartial", NavMeshPathStatus::Partial);
    c.Value("PathInvalid", NavMeshPathStatus::Invalid);
});

const Class<NavMeshPath> NavMeshPath::s_Class("NavMeshPath", [](Builder<NavMeshPath>& c) {
    c.New<>();
    c.Variable("corners", &NavMeshPath::Corners);
    c.Variable("status", &NavMeshPath::Status);
});
