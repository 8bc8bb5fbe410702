#pragma once
// Window: Edit Subject Areas: those in which a class needs credits to graduate.
void EditSubjectAreas();
