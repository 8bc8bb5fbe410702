#pragma once
// Window: Teachers and Rooms: the hundred teachers and the hundred rooms of the open building, or of the district.

void EditTeachersAndRooms();
