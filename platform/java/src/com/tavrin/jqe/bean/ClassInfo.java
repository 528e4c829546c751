package com.tavrin.jqe.bean;

import java.beans.IntrospectionException;
import java.beans.Introspector;
import java.beans.PropertyDescriptor;
import java.lang.reflect.AccessibleObject;
import java.lang.reflect.Field;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.ArrayList;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;

/**
 * What an object of a class shows as a struct. Swing's events have no public fields, so the readable properties count as
 * fields, after the real ones. Members are read by number: first the constants, then the fields.
 */
public final class ClassInfo {
    public final String[] constantNames, fieldNames;
    public final int[] constantTypes, fieldTypes;
    public final boolean isArray;
    public final int arrayType;

    private final List<AccessibleObject> members = new ArrayList<>();

    ClassInfo(Class<?> type) throws IntrospectionException {
        isArray = type.isArray();
        arrayType = isArray ? ClassInfoServer.codeOf(type.getComponentType()) : 0;
        Map<String, AccessibleObject> constants = new LinkedHashMap<>(), fields = new LinkedHashMap<>();
        for (Field field : type.getFields()) {
            if (!Modifier.isStatic(field.getModifiers())) {
                fields.putIfAbsent(field.getName(), field);
            } else if (Modifier.isFinal(field.getModifiers())) {
                constants.putIfAbsent(field.getName(), field);
            }
        }
        for (PropertyDescriptor property : Introspector.getBeanInfo(type).getPropertyDescriptors()) {
            if (property.getReadMethod() != null && !property.getName().equals("class")) {
                fields.putIfAbsent(property.getName(), property.getReadMethod());
            }
        }
        constantNames = constants.keySet().toArray(new String[0]);
        constantTypes = constants.values().stream().mapToInt(ClassInfo::typeCodeOf).toArray();
        fieldNames = fields.keySet().toArray(new String[0]);
        fieldTypes = fields.values().stream().mapToInt(ClassInfo::typeCodeOf).toArray();
        members.addAll(constants.values());
        members.addAll(fields.values());
        members.forEach(AccessibleObject::trySetAccessible);  // for public members of a class that is not public
    }

    private static int typeCodeOf(AccessibleObject member) {
        return ClassInfoServer.codeOf(member instanceof Field field ? field.getType() : ((Method) member).getReturnType());
    }

    public Object getObjectField(Object object, int number) throws ReflectiveOperationException {
        AccessibleObject member = members.get(number);
        return member instanceof Field field ? field.get(object) : ((Method) member).invoke(object);
    }

    public boolean getBooleanField(Object object, int number) throws ReflectiveOperationException {
        return (boolean) getObjectField(object, number);
    }

    public byte getByteField(Object object, int number) throws ReflectiveOperationException {
        return (byte) getObjectField(object, number);
    }

    public char getCharField(Object object, int number) throws ReflectiveOperationException {
        return (char) getObjectField(object, number);
    }

    public short getShortField(Object object, int number) throws ReflectiveOperationException {
        return (short) getObjectField(object, number);
    }

    public int getIntField(Object object, int number) throws ReflectiveOperationException {
        return (int) getObjectField(object, number);
    }

    public long getLongField(Object object, int number) throws ReflectiveOperationException {
        return (long) getObjectField(object, number);
    }

    public float getFloatField(Object object, int number) throws ReflectiveOperationException {
        return (float) getObjectField(object, number);
    }

    public double getDoubleField(Object object, int number) throws ReflectiveOperationException {
        return (double) getObjectField(object, number);
    }
}
